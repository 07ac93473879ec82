/**
 * Builds SVG and HTML as plain strings. The drawing helpers all end in `shape`, which writes one
 * element with its attributes, and `group` nests their results. `layer` wraps such markup in an
 * SVG of its own, placed on a page of 1024 by 1920 units, and `troupe` wraps layers in a div that
 * can be animated as one. Values are inserted as they stand, so they must already be valid markup.
 */
type Attrs = Record<string, string | number>;

/**
 * Each attribute brings its own leading space, so an empty object adds nothing to the tag.
 */
const attributes = (values: Attrs) =>
    Object.entries(values)
        .map(([name, value]) => ` ${name}="${value}"`)
        .join('');

export const shape = (tag: string, values: Attrs, inside = '') => `<${tag}${attributes(values)}>${inside}</${tag}>`;
/**
 * `more` is spread last, here and in the helpers below, so it can override the attributes set
 * before it.
 */
export const path = (d: string, fill: string, more: Attrs = {}) => shape('path', { d, fill, ...more });
export const line = (d: string, stroke: string, width: number, more: Attrs = {}) =>
    path(d, 'none', { stroke, 'stroke-width': width, 'stroke-linecap': 'round', 'stroke-linejoin': 'round', ...more });
/**
 * SVG uses `rx` for `ry` too when that is missing, so one radius rounds the corners evenly.
 */
export const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0, more: Attrs = {}) =>
    shape('rect', { x, y, width, height, fill, rx: radius, ...more });
export const oval = (cx: number, cy: number, rx: number, ry: number, fill: string, more: Attrs = {}) =>
    shape('ellipse', { cx, cy, rx, ry, fill, ...more });
export const group = (values: Attrs, ...parts: string[]) => shape('g', values, parts.join(''));
/**
 * Returns attributes for `group`, not markup. The scale applies first, so x and y stay in the
 * parent's units: `place(10, 20, 2)` takes the point (3, 4) to (16, 28).
 */
export const place = (x: number, y: number, size = 1) => ({ transform: `translate(${x} ${y}) scale(${size})` });

/**
 * Spreads the colours evenly: three get the offsets 0, 0.5 and 1. At least two are needed, as one
 * would divide zero by zero. Coordinates are fractions of the painted shape's bounding box, so the
 * default runs from its top to its bottom.
 */
const gradient = (id: string, stops: string[], more: Attrs = { x1: 0, y1: 0, x2: 0, y2: 1 }, tag = 'linearGradient') =>
    shape(
        tag,
        { id, ...more },
        stops.map((color, i) => `<stop offset="${i / (stops.length - 1)}" stop-color="${color}"/>`).join(''),
    );
/**
 * The centre lies up and to the left of the middle, which puts the light on that side.
 */
const ball = (id: string, stops: string[]) => gradient(id, stops, { cx: 0.38, cy: 0.28, r: 0.8 }, 'radialGradient');

export const shade = '#5C3A21';
export const white = '#FFFDF6';

/** Gradients, which drawings refer to by id. */
export const paints = [
    gradient('sky', ['#7CCFF5', '#BDE9FB', '#FFF4DE']),
    gradient('lawn', ['#B4E272', '#8FCC5A', '#7DBE4C']),
    gradient('hill', ['#CDEB95', '#A6DA68']),
    gradient('way', ['#F0DCB4', '#FFF1D8']),
    gradient('wall', ['#FFFBF2', '#FBEBD0']),
    gradient('roof', ['#FF8A74', '#EE5F4B']),
    gradient('glass', ['#8FD6F7', '#E4F8FF']),
    gradient('wood', ['#F4BE79', '#D98B45']),
    gradient('dress', ['#4C8AF0', '#3368CF']),
    gradient('letters', ['#FFE98A', '#FFB92B']),
    ball('sun', ['#FFF9D8', '#FFD95C']),
    ball('leaf', ['#C4EC6A', '#6CC64B', '#3E9A52']),
    ball('blossom', ['#FFE4EA', '#FFA9C3', '#F07FA6']),
    ball('skin', ['#FFE4C8', '#FFD3AC', '#F0B488']),
    ball('brown', ['#8A5738', '#6B412F', '#4C2C22']),
    ball('navy', ['#4A5B8C', '#2F3C5E', '#222B47']),
    ball('ginger', ['#F0A35C', '#D9813C', '#AE5F28']),
    ball('bush', ['#B9E85F', '#5DB947', '#3E9A52']),
];

/** Creates a separate SVG, which browsers can move without drawing it again. */
export const layer = (name: string, [x, y, width, height]: number[], inside: string) => {
    // Percentages of the page, so layers scale with their container: x = 512 gives 50%, and so
    // does y = 960. The same rectangle serves as the view box, so `inside` keeps using page units.
    const place = `left:${x / 10.24}%;top:${y / 19.2}%;width:${width / 10.24}%;height:${height / 19.2}%`;
    return `<svg class="${name}" viewBox="${x} ${y} ${width} ${height}" style="${place};">${inside}</svg>`;
};

/** Parts that move together. */
export const troupe = (name: string, style: string, ...layers: string[]) =>
    `<div class="${name}" style="${style}">${layers.join('')}</div>`;
