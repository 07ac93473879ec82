import { ink } from './color';
import { AUTO, borderEdges, flexSetters, PERCENT } from './flex';
import type { Gradient, Stop } from './gradient';
import { type GuiNode, LAYOUT, MESH, MOVE, PLACE } from './node';
import type { Text } from './text';

export type Value = number | string | boolean;
export type Values = readonly Value[];

/** `put` writes a property's values into a node and returns the flags of what this invalidates. */
type Prop = { init: Values; put(node: GuiNode, values: Values): number };

type N = readonly number[];
type Box = [number, number, number, number];

const styleProp = (stale: number, init: Values, write: (node: GuiNode, values: N) => void): Prop => ({
    init,
    put(node, values) {
        write(node, values as N);
        return stale;
    },
});

const layoutProp = (set: (flex: GuiNode['flex'], values: never) => void, init: Values): Prop => ({
    init,
    put(node, values) {
        set(node.flex, values as never);
        return LAYOUT;
    },
});

/** A limit, padding or margin. If it is in percent, `measureAgain` must write it again before each layout. */
const relativeProp = (set: Parameters<typeof layoutProp>[0], init: Values): Prop => ({
    init,
    put(node, values) {
        set(node.flex, values as never);
        if (values[0] === PERCENT) node.surface.percentNodes.add(node);
        return LAYOUT;
    },
});

/** A text property, ignored by nodes without text. `affectsLayout`: whether it can change the size of the text. */
const textProp = (affectsLayout: boolean, init: Values, write: (text: Text, values: N) => void): Prop => ({
    init,
    put(node, values) {
        if (!node.text) return 0;
        write(node.text, values as N);
        if (affectsLayout) node.text.reset();
        return affectsLayout ? LAYOUT | MESH : MESH;
    },
});

const borderProp = (edge: number): Prop =>
    styleProp(LAYOUT | MESH, [0], (node, [width]) => {
        node.flex.setBorder(borderEdges[edge], width);
        node.borders[edge] = width;
    });

/** Reads the angle, then red, green, blue, alpha and position of each stop. Returns null without stops. */
function gradient([angle, ...parts]: N): Gradient | null {
    const stops: Stop[] = [];
    for (let i = 0; i + 4 < parts.length; i += 5) {
        stops.push({ color: ink(parts[i], parts[i + 1], parts[i + 2], parts[i + 3]), at: parts[i + 4] });
    }
    return stops.length ? { angle, stops } : null;
}

const shadow = ([x, y, blur, spread, r, g, b, a]: N) => (a > 0 ? { x, y, blur, spread, color: ink(r, g, b, a) } : null);

const places = ['left', 'top', 'right', 'bottom'] as const;
const limits = ['minWidth', 'minHeight', 'maxWidth', 'maxHeight'] as const;
const sides = ['Left', 'Top', 'Right', 'Bottom'] as const;
const paddings = sides.map((side) => `padding${side}` as const);
const margins = sides.map((side) => `margin${side}` as const);
const codes = [
    'flexDirection',
    'flexWrap',
    'flexGrow',
    'flexShrink',
    'alignItems',
    'alignSelf',
    'alignContent',
    'justifyContent',
] as const;

const each = <T extends string>(names: readonly T[], prop: (name: T, at: number) => Prop) =>
    Object.fromEntries(names.map((name, at) => [name, prop(name, at)]));

/** Style properties by name. Enumerations are numbers from 0. */
export const props: Record<string, Prop> = {
    ...each(places, (name) => layoutProp(flexSetters[name], [0, Number.NaN])),
    ...each(limits, (name) => relativeProp(flexSetters[name], [0, Number.NaN])),
    ...each([...paddings, ...margins], (name) => relativeProp(flexSetters[name], [0, 0])),
    ...each(codes, (name) => layoutProp(flexSetters[name], [0])),
    ...each(['width', 'height'] as const, (name) => layoutProp(flexSetters[name], [AUTO, 0])),
    ...each(
        sides.map((side) => `border${side}`),
        (_, edge) => borderProp(edge),
    ),
    position: styleProp(LAYOUT, [0], (node, values) => {
        flexSetters.position(node.flex, values);
        node.absolute = values[0] === 1;
        // the node's siblings may move
        node.parent?.invalidate(LAYOUT);
    }),
    display: styleProp(LAYOUT | PLACE, [0], (node, values) => {
        flexSetters.display(node.flex, values);
        node.displayed = values[0] === 0;
    }),

    visibility: styleProp(PLACE, [1], (node, [on]) => (node.visible = !!on)),
    overflow: styleProp(PLACE, [0], (node, [on]) => (node.clipped = !!on)),
    opacity: styleProp(PLACE, [1], (node, [share]) => (node.opacity = Math.max(0, Math.min(1, share)))),
    enable: styleProp(0, [0], (node, [code]) => (node.enable = code)),
    zIndex: styleProp(PLACE, [0], (node, [z]) => {
        node.z = z;
        if (node.parent) node.parent.painted = null;
    }),

    translateX: styleProp(MOVE, [0, 0], (node, [pixels, share]) => {
        node.moveX = pixels;
        node.moveXShare = share;
    }),
    translateY: styleProp(MOVE, [0, 0], (node, [pixels, share]) => {
        node.moveY = pixels;
        node.moveYShare = share;
    }),
    rotate: styleProp(MOVE, [0], (node, [degrees]) => (node.turn = degrees)),
    scale: styleProp(MOVE, [1, 1], (node, [x, y]) => {
        node.scaleX = x;
        node.scaleY = y;
    }),
    transformOrigin: styleProp(PLACE, [1, 0.5, 1, 0.5], (node, [unitX, x, unitY, y]) => {
        node.originX = x;
        node.originY = y;
        node.originXIsShare = unitX === 1;
        node.originYIsShare = unitY === 1;
    }),

    backgroundColor: styleProp(MESH, [0, 0, 0, 0], (node, [r, g, b, a]) => (node.background = ink(r, g, b, a))),
    background: styleProp(MESH, [], (node, values) => (node.gradient = gradient(values))),
    borderRadius: styleProp(MESH, [0, 0], (node, [radius]) => (node.radius = radius)),
    borderColor: styleProp(MESH, [0, 0, 0, 0], (node, [r, g, b, a]) => (node.borderColor = ink(r, g, b, a))),
    boxShadow: styleProp(MESH, [0, 0, 0, 0, 0, 0, 0, 0], (node, values) => (node.shadow = shadow(values))),

    backgroundImage: {
        init: [''],
        put(node, [source]) {
            node.surface.pictures.hold(source as string, node.source);
            node.source = source as string;
            return node.kind === 'image' ? MESH | LAYOUT : MESH;
        },
    },
    borderImageSource: {
        init: [''],
        put(node, [source]) {
            node.surface.pictures.hold(source as string, node.frame);
            node.frame = source as string;
            return MESH;
        },
    },
    imageClip: styleProp(MESH, [0, 0, 1, 1], (node, values) => (node.clip = values.slice(0, 4) as Box)),
    objectFit: styleProp(MESH, [0], (node, [fit]) => (node.fit = fit)),
    borderImageClip: styleProp(MESH, [0, 0, 1, 1], (node, values) => (node.frameClip = values.slice(0, 4) as Box)),
    borderImageSlice: styleProp(MESH, [0, 0, 0, 0, 0], (node, values) => {
        node.slice = { ...node.slice, edges: values.slice(0, 4) as Box, fill: !!values[4] };
    }),
    borderImageRepeat: styleProp(MESH, [0, 0], (node, [x, y]) => {
        node.slice = { ...node.slice, repeatX: x, repeatY: y };
    }),
    filter: styleProp(PLACE, [0, 0, 0], (node, [h, s, i]) => (node.tone = h || s || i ? [h, s, i] : null)),

    color: textProp(false, [0, 0, 0, 1], (t, [r, g, b, a]) => (t.color = ink(r, g, b, a))),
    textGradient: textProp(false, [], (t, values) => (t.gradient = gradient(values))),
    textStroke: textProp(false, [0, 0, 0, 0, 1], (t, [width, r, g, b, a]) => {
        t.strokeWidth = width;
        t.strokeColor = ink(r, g, b, a);
    }),
    textShadow: textProp(false, [0, 0, 0, 0, 0, 0, 0], (t, [x, y, blur, ...color]) => {
        t.shadow = shadow([x, y, blur, 0, ...color]);
    }),
    textAlign: textProp(false, [0], (t, [code]) => (t.align = code)),
    textIndent: textProp(true, [0], (t, [indent]) => (t.indent = indent)),
    fontSize: textProp(true, [16], (t, [size]) => (t.size = size)),
    fontStyle: textProp(true, [0], (t, [style]) => (t.style = style)),
    fontWeight: textProp(true, [500], (t, [weight]) => (t.weight = weight)),
    letterSpacing: textProp(true, [0], (t, [space]) => (t.letterSpacing = space)),
    wordSpacing: textProp(true, [0], (t, [space]) => (t.wordSpacing = space)),
    lineHeight: textProp(true, [0], (t, [height]) => (t.lineHeight = height)),
    whiteSpace: textProp(true, [0], (t, [code]) => (t.whiteSpace = code)),
    fontFamily: {
        init: [''],
        put(node, [family]) {
            if (!node.text) return 0;
            node.text.family = family as string;
            node.text.reset();
            return LAYOUT | MESH;
        },
    },
};

const same = (a: Values, b: Values) => a.length === b.length && a.every((value, i) => Object.is(value, b[i]));

/** Writes a property and invalidates what depends on it, unless the values are unchanged. */
export function write(node: GuiNode, name: string, values: Values) {
    const last = node.last.get(name);
    if (last && same(last, values)) return;
    node.last.set(name, values);
    const stale = props[name].put(node, values);
    if (stale & LAYOUT && node.text) node.flex.markDirty();
    if (stale) node.invalidate(stale);
}

/**
 * Rewrites the limits, paddings and margins that are in percent. Otherwise the layout library uses cached measurements,
 * even if the parent's size has changed.
 */
export function measureAgain(node: GuiNode) {
    for (const name of [...limits, ...paddings, ...margins]) {
        const values = node.last.get(name);
        if (values?.[0] !== PERCENT) continue;
        flexSetters[name](node.flex, props[name].init as never);
        flexSetters[name](node.flex, values as never);
    }
    node.invalidate(LAYOUT);
}
