import {
    Align,
    Display,
    Edge,
    FlexDirection,
    Justify,
    loadYoga,
    type Node,
    PositionType,
    Wrap,
    type Yoga,
} from 'yoga-layout/load';

export type Flex = Node;

let yoga: Yoga | undefined;
let config: ReturnType<Yoga['Config']['create']>;

/** Loads the layout library, which is WebAssembly. Must resolve before the first node is created. */
export async function loadFlex() {
    if (yoga) return;
    const loaded = await loadYoga();
    config = loaded.Config.create();
    config.setPointScaleFactor(0); // no rounding: layout units aren't screen pixels
    yoga = loaded;
}

export function createFlex(): Flex {
    if (!yoga) throw new Error('GUI layout is not loaded yet: wait for loadFlex()');
    const flex = yoga.Node.createWithConfig(config);
    flex.setFlexDirection(FlexDirection.Row);
    flex.setAlignItems(Align.FlexStart);
    return flex;
}

export const PERCENT = 1;
export const AUTO = 2;

type Length = readonly [unit: number, value: number];

/** Creates a setter for a length in pixels, percent or, where possible, auto. */
const length =
    (pixels: (n: Flex, v: number) => void, percent: (n: Flex, v: number) => void, auto?: (n: Flex) => void) =>
    (n: Flex, [unit, value]: Length) => {
        if (unit === PERCENT) percent(n, value * 100);
        else if (unit === AUTO) auto ? auto(n) : pixels(n, Number.NaN);
        else pixels(n, value);
    };

const margin = (edge: Edge) =>
    length(
        (n, v) => n.setMargin(edge, v),
        (n, v) => n.setMarginPercent(edge, v),
        (n) => n.setMarginAuto(edge),
    );
const padding = (edge: Edge) =>
    length(
        (n, v) => n.setPadding(edge, v),
        (n, v) => n.setPaddingPercent(edge, v),
    );
const position = (edge: Edge) =>
    length(
        (n, v) => n.setPosition(edge, v),
        (n, v) => n.setPositionPercent(edge, v),
    );

/** Creates a setter for an enumeration. `values` are the library's numbers in the order of our codes. */
const code =
    <T>(set: (n: Flex, v: T) => void, values: T[]) =>
    (n: Flex, [value]: readonly number[]) =>
        set(n, values[value] ?? values[0]);

const { FlexStart, FlexEnd, Center, Baseline, Stretch, SpaceBetween, SpaceAround, Auto } = Align;

/** Setters of the layout properties, by the name of the style property. */
export const flexSetters = {
    width: length(
        (n, v) => n.setWidth(v),
        (n, v) => n.setWidthPercent(v),
        (n) => n.setWidthAuto(),
    ),
    height: length(
        (n, v) => n.setHeight(v),
        (n, v) => n.setHeightPercent(v),
        (n) => n.setHeightAuto(),
    ),
    minWidth: length(
        (n, v) => n.setMinWidth(v),
        (n, v) => n.setMinWidthPercent(v),
    ),
    minHeight: length(
        (n, v) => n.setMinHeight(v),
        (n, v) => n.setMinHeightPercent(v),
    ),
    maxWidth: length(
        (n, v) => n.setMaxWidth(v),
        (n, v) => n.setMaxWidthPercent(v),
    ),
    maxHeight: length(
        (n, v) => n.setMaxHeight(v),
        (n, v) => n.setMaxHeightPercent(v),
    ),
    marginLeft: margin(Edge.Left),
    marginTop: margin(Edge.Top),
    marginRight: margin(Edge.Right),
    marginBottom: margin(Edge.Bottom),
    paddingLeft: padding(Edge.Left),
    paddingTop: padding(Edge.Top),
    paddingRight: padding(Edge.Right),
    paddingBottom: padding(Edge.Bottom),
    left: position(Edge.Left),
    top: position(Edge.Top),
    right: position(Edge.Right),
    bottom: position(Edge.Bottom),
    position: code((n, v) => n.setPositionType(v), [PositionType.Relative, PositionType.Absolute]),
    display: code((n, v) => n.setDisplay(v), [Display.Flex, Display.None]),
    flexDirection: code(
        (n, v) => n.setFlexDirection(v),
        [FlexDirection.Row, FlexDirection.Column, FlexDirection.RowReverse, FlexDirection.ColumnReverse],
    ),
    flexWrap: code((n, v) => n.setFlexWrap(v), [Wrap.NoWrap, Wrap.Wrap, Wrap.WrapReverse]),
    flexGrow: (n: Flex, [v]: readonly number[]) => n.setFlexGrow(v),
    flexShrink: (n: Flex, [v]: readonly number[]) => n.setFlexShrink(v),
    alignItems: code((n, v) => n.setAlignItems(v), [FlexStart, FlexEnd, Center, Baseline, Stretch]),
    alignSelf: code((n, v) => n.setAlignSelf(v), [Auto, FlexStart, FlexEnd, Center, Baseline, Stretch]),
    alignContent: code(
        (n, v) => n.setAlignContent(v),
        [FlexStart, FlexEnd, Center, Stretch, SpaceBetween, SpaceAround],
    ),
    justifyContent: code(
        (n, v) => n.setJustifyContent(v),
        [
            Justify.FlexStart,
            Justify.FlexEnd,
            Justify.Center,
            Justify.SpaceBetween,
            Justify.SpaceAround,
            Justify.SpaceEvenly,
        ],
    ),
};

export const borderEdges = [Edge.Left, Edge.Top, Edge.Right, Edge.Bottom];
