export type Attrs = Record<string, string | number>;

export const attributes = (values: Attrs) =>
    Object.entries(values)
        .map(([name, value]) => ` ${name}="${value}"`)
        .join('');

export const shape = (tag: string, values: Attrs, inside = '') => `<${tag}${attributes(values)}>${inside}</${tag}>`;
export const path = (d: string, fill: string, more: Attrs = {}) => shape('path', { d, fill, ...more });
export const line = (d: string, stroke: string, width: number, more: Attrs = {}) =>
    path(d, 'none', { stroke, 'stroke-width': width, 'stroke-linecap': 'round', 'stroke-linejoin': 'round', ...more });
export const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0, more: Attrs = {}) =>
    shape('rect', { x, y, width, height, fill, rx: radius, ...more });
export const disc = (cx: number, cy: number, r: number, fill: string, more: Attrs = {}) =>
    shape('circle', { cx, cy, r, fill, ...more });
export const group = (values: Attrs, ...parts: string[]) => shape('g', values, parts.join(''));
export const turned = (degrees: number, ...parts: string[]) =>
    group({ transform: `rotate(${degrees} 128 128)` }, ...parts);

/** A shape with an outline of its own colour, which rounds its corners. */
export const soft = (d: string, fill: string, width: number) =>
    path(d, fill, { stroke: fill, 'stroke-width': width, 'stroke-linejoin': 'round' });

/** A vertical gradient, to fill shapes with `url(#id)`. */
export const gradient = (id: string, ...colors: string[]) =>
    shape(
        'linearGradient',
        { id, x1: 0, y1: 0, x2: 0, y2: 1 },
        colors.map((color, i) => `<stop offset="${i / (colors.length - 1)}" stop-color="${color}"/>`).join(''),
    );

/** Text in the game's title font. `edge` is the colour and stroke width of its outline. */
export const letters = (text: string, x: number, y: number, size: number, fill: string, edge?: [string, number]) =>
    shape(
        'text',
        {
            ...{ x, y, 'font-family': 'Title', 'font-size': size, 'text-anchor': 'middle', fill },
            ...(edge && {
                stroke: edge[0],
                'stroke-width': edge[1],
                'stroke-linejoin': 'round',
                'paint-order': 'stroke',
            }),
        },
        text,
    );

/** Returns the outline of a star with five points. */
export function star(outer: number, inner: number, cx = 128, cy = 128): string {
    const corners = Array.from({ length: 10 }, (_, i) => {
        const radius = i % 2 ? inner : outer;
        const angle = (i * Math.PI) / 5 - Math.PI / 2;
        return `${(cx + Math.cos(angle) * radius).toFixed(1)} ${(cy + Math.sin(angle) * radius).toFixed(1)}`;
    });
    return `M${corners.join('L')}Z`;
}

/** Prefixes the ids in a drawing, so that several drawings can be combined in one image. */
export const prefixIds = (drawn: string, mark: string | number) =>
    drawn.replace(/(\bid="|url\(#|href="#)/g, `$1m${mark}-`);
