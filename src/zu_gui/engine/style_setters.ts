/*
 * Turns style values that are already parsed into commands for a `StyleTarget`. A caller picks a
 * function from `setters` by property name and passes the target and the value; small factories
 * such as `given`, `or` and `onText` decide what happens when the value is absent or the target
 * isn't text. Lengths go through `sendLength`, which picks the command by unit. Translations and
 * rotations also read and update the `StyleState` part of the target, so their result depends on
 * what was set before, and `transform` has to reset that state together with the engine.
 */
import { getAtomnumber } from 'zu_utils/wasm/atom';
import { Display, Edge, EnabledTypes, FitTypes, LengthUnitType } from './enum';
import type { StyleCommand } from './gui_style';
import {
    BoxA,
    BoxB,
    BoxL,
    BoxR,
    BoxT,
    type GradientData,
    GradientTypes,
    type IBorder,
    type IBox,
    type IBoxShadow,
    type IClip,
    type IColor,
    type IFilter,
    type ILengthData,
    type ILengthVector2,
    type ISlice,
    type IStroke,
    type ITextShadow,
    type ITransformEntry,
    type IVector2,
    imageSource,
    noValue,
} from './tools';

const { Pixel, Percent, Auto } = LengthUnitType;

/** Last values of some properties. Translations and rotations are sent as differences from these values. */
export class StyleState {
    /**
     * Holds the unit as well as the number, because undoing a translation needs the command of the
     * unit it was sent in.
     */
    _translateX: ILengthData = [Pixel, 0];
    _translateY: ILengthData = [Pixel, 0];
    /**
     * In degrees. `rotate` subtracts this from the new angle, so it must match what the engine has
     * accumulated.
     */
    _rotate = 0;
    _scale?: IVector2 = undefined;
    _imageClip?: IClip = undefined;
    _borderImageClip?: IClip = undefined;
    _borderImageSlice?: ISlice = undefined;
    _borderImageRepeat?: IVector2 = undefined;
    _scrollBehavior?: string = undefined;
}

/** Receives the commands for style values: the style of an element, or a class of a sheet. */
export interface StyleTarget extends StyleState {
    /**
     * Setters wrapped in `onText` do nothing when this is false.
     */
    readonly isText: boolean;
    send(command: StyleCommand, ...args: unknown[]): void;
}

/**
 * Null and undefined both mean that the value is absent. The wrapper around a setter decides
 * whether that is ignored or sends a default.
 */
type Setter<V> = (to: StyleTarget, value: V | null | undefined) => void;

/** Ignores absent values, so they don't reset the property. */
const given =
    <V>(set: (to: StyleTarget, value: V) => void): Setter<V> =>
    (to, value) => {
        if (!noValue(value)) set(to, value as V);
    };

/**
 * For commands that take the value as their single argument.
 */
const plain = <V = number>(command: StyleCommand) => given<V>((to, value) => to.send(command, value));
/**
 * Spreads a tuple into separate arguments, so the order inside the tuple must be the order the
 * command expects. A colour [1, 0.8, 0, 1] becomes four arguments.
 */
const list = <V extends readonly unknown[]>(command: StyleCommand) =>
    given<V>((to, values) => to.send(command, ...values));
/**
 * Unlike `given`, an absent value sends the default, which resets the property. Values such as
 * false and 0 are sent as they are, since `??` replaces just null and undefined.
 */
const or =
    <V>(command: StyleCommand, absent: V): Setter<V> =>
    (to, value) =>
        to.send(command, value ?? absent);
/**
 * The check comes before the inner setter, so a default from `or` isn't sent to an element without
 * text either.
 */
const onText =
    <V>(set: Setter<V>): Setter<V> =>
    (to, value) => {
        if (to.isText) set(to, value);
    };

type Units = Partial<Record<LengthUnitType, StyleCommand>>;

/** Sends a length with the command for its unit. Sends nothing if there is no such command. */
function sendLength(to: StyleTarget, units: Units, [unit, value]: ILengthData, ...before: unknown[]) {
    // `before` holds arguments that precede the length, such as the edge. A top margin of [Pixel,
    // 5] sends 'set_margin', Edge.Top, 5, while an automatic one sends 'set_margin_auto', Edge.Top
    // without a number.
    const command = units[unit];
    if (command) to.send(command, ...before, ...(unit === Auto ? [] : [value]));
}

const size = (units: Units) => given<ILengthData>((to, length) => sendLength(to, units, length));

const margins: Units = { [Pixel]: 'set_margin', [Percent]: 'set_margin_percent', [Auto]: 'set_margin_auto' };
/**
 * There is no entry for Auto, so an automatic padding sends nothing and the earlier padding stays.
 */
const paddings: Units = { [Pixel]: 'set_padding', [Percent]: 'set_padding_percent' };
/**
 * Border widths exist in pixels alone; a width in another unit sends nothing.
 */
const borders: Units = { [Pixel]: 'set_border' };
const positions: Units = { [Pixel]: 'set_position', [Percent]: 'set_position_percent' };

/**
 * Pairs the index of a length in an `IBox` with the edge it belongs to.
 */
const slots = [
    [BoxT, Edge.Top],
    [BoxR, Edge.Right],
    [BoxB, Edge.Bottom],
    [BoxL, Edge.Left],
];

const edge = (units: Units, at: Edge) => given<ILengthData>((to, length) => sendLength(to, units, length, at));

function box(units: Units) {
    return given<IBox>((to, value) => {
        // The first slot stands for all four edges and takes one command. The test is on the
        // tuple, not on its number, so [Pixel, 0] counts as set and does send a zero.
        const all = value[BoxA];
        // Edges without a length are skipped and keep their earlier value.
        if (all) sendLength(to, units, all, Edge.All);
        else for (const [slot, at] of slots) if (value[slot]) sendLength(to, units, value[slot], at);
    });
}

/**
 * An absent offset must still be sent, as NaN, because the earlier offset would otherwise stay in
 * force. An automatic offset has no command in `positions` and sends nothing.
 */
const position =
    (at: Edge): Setter<ILengthData> =>
    (to, length) =>
        noValue(length) ? to.send('set_position', at, Number.NaN) : sendLength(to, positions, length, at);

const gradient = (command: StyleCommand) =>
    given<GradientData>((to, { _t, direction, color_and_positions }) => {
        // The command takes an angle and the stops, which describe a linear gradient. Other types
        // send nothing.
        if (_t === GradientTypes.linear) to.send(command, direction, color_and_positions);
    });

const moves = {
    _translateX: { [Pixel]: 'transform_translate_x', [Percent]: 'transform_translate_x_percent' },
    _translateY: { [Pixel]: 'transform_translate_y', [Percent]: 'transform_translate_y_percent' },
} as const;

/**
 * Creates a setter for translations. The GUI engine adds translations, so only the difference is sent. If the unit
 * changes, the old translation is undone first.
 */
const move = (axis: keyof typeof moves) =>
    given<ILengthData>((to, [unit, value]) => {
        const [oldUnit, oldValue] = to[axis];
        // Any unit other than Pixel uses the percent command, so there are two kinds of
        // translation to keep apart.
        const moveUnit = unit === Pixel ? Pixel : Percent;
        const oldMoveUnit = oldUnit === Pixel ? Pixel : Percent;
        // An old value of 0 has nothing to undo, even if its unit differs.
        const isUnitChanged = moveUnit !== oldMoveUnit && oldValue !== 0;
        // Pixels and percentages can't be subtracted from each other, so the old amount is taken
        // back in its own unit. Going from 10 pixels to 0.5 as a percentage sends -10 in pixels,
        // then 0.5 as a percentage.
        if (isUnitChanged) to.send(moves[axis][oldMoveUnit], -oldValue);
        // Within one unit the difference is enough: going from 10 to 25 pixels sends 15. After a
        // change of unit the full value is sent.
        to.send(moves[axis][moveUnit], moveUnit === oldMoveUnit ? value - oldValue : value);
        // Must come after the commands, which still need the old value.
        to[axis] = [unit, value];
    });

const translateX = move('_translateX');
const translateY = move('_translateY');
/**
 * Uses the same setters, and so the same stored values, as the single axes. The two forms can
 * therefore be mixed on one target.
 */
const translate = given<ILengthVector2>((to, [x, y]) => {
    translateX(to, x);
    translateY(to, y);
});
const rotate = given<number>((to, degrees) => {
    // An angle equal to the stored one sends nothing. Going from 30 to 45 degrees sends 15.
    if (degrees !== to._rotate) to.send('transform_rotate', degrees - to._rotate);
    to._rotate = degrees;
});
const scale = given<IVector2>((to, [x, y]) => {
    // Both factors are sent as they are, not as a difference from `_scale`.
    to.send('transform_scale', x, y);
    to._scale = [x, y];
});

const transform: Setter<ITransformEntry[]> = (to, entries) => {
    // The engine is cleared before the entries are applied, in list order. An absent list just
    // clears.
    to.send('clear_transform');
    // After the clear, differences must count from zero again. With the old angle still stored,
    // applying the same rotation a second time would send nothing and the element would stay
    // unrotated. The unit may stay, because a value of 0 is never undone.
    to._translateX = [to._translateX[0], 0];
    to._translateY = [to._translateY[0], 0];
    to._rotate = 0;
    for (const entry of entries ?? []) {
        if (entry.t === 't') translate(to, entry.d);
        else if (entry.t === 'r') rotate(to, entry.d);
        else scale(to, entry.d);
    }
};

/**
 * The tuple starts at the top, but the command wants left, top, right, bottom. The unit in the
 * fifth place isn't sent.
 */
export const sendClip = (to: StyleTarget, command: StyleCommand, [top, right, bottom, left]: IClip) =>
    to.send(command, left, top, right, bottom);
/**
 * Keeps the order of the tuple, unlike `sendClip`, and turns the 1 or 0 for the middle into a
 * boolean. The unit isn't sent.
 */
export const sendSlice = (to: StyleTarget, [top, right, bottom, left, fill]: ISlice) =>
    to.send('set_border_image_slice', top, right, bottom, left, fill !== 0);

/** Functions that set a style property, by its name. */
export const setters = {
    width: size({ [Pixel]: 'set_width', [Percent]: 'set_width_percent', [Auto]: 'set_width_auto' }),
    height: size({ [Pixel]: 'set_height', [Percent]: 'set_height_percent', [Auto]: 'set_height_auto' }),
    minWidth: size({ [Pixel]: 'set_min_width', [Percent]: 'set_min_width_percent' }),
    minHeight: size({ [Pixel]: 'set_min_height', [Percent]: 'set_min_height_percent' }),
    maxWidth: size({ [Pixel]: 'set_max_width', [Percent]: 'set_max_width_percent' }),
    maxHeight: size({ [Pixel]: 'set_max_height', [Percent]: 'set_max_height_percent' }),

    margin: box(margins),
    marginTop: edge(margins, Edge.Top),
    marginRight: edge(margins, Edge.Right),
    marginBottom: edge(margins, Edge.Bottom),
    marginLeft: edge(margins, Edge.Left),
    padding: box(paddings),
    paddingTop: edge(paddings, Edge.Top),
    paddingRight: edge(paddings, Edge.Right),
    paddingBottom: edge(paddings, Edge.Bottom),
    paddingLeft: edge(paddings, Edge.Left),
    borderWidth: ((to, value) =>
        noValue(value) ? to.send('set_border', Edge.All, 0) : box(borders)(to, value)) as Setter<IBox>,
    border: ((to, value) => {
        // An absent border sets the width to 0 on all edges. The colour is left alone.
        if (noValue(value)) {
            to.send('set_border', Edge.All, 0);
            return;
        }
        sendLength(to, borders, value[0], Edge.All);
        to.send('set_border_color', ...value[1]);
    }) as Setter<IBorder>,
    top: position(Edge.Top),
    right: position(Edge.Right),
    bottom: position(Edge.Bottom),
    left: position(Edge.Left),

    display: or('set_display', Display.Flex),
    visibility: or('set_visibility', true),
    overflow: or('set_overflow', false),
    objectFit: or('set_object_fit', FitTypes.None),
    pointerEvents: or('set_enable', EnabledTypes.auto),
    opacity: plain('set_opacity'),
    zIndex: plain('set_zindex'),
    position: plain('set_position_type'),
    flexDirection: plain('set_flex_direction'),
    flexWrap: plain('set_flex_wrap'),
    flexGrow: plain('set_flex_grow'),
    flexShrink: plain('set_flex_shrink'),
    alignSelf: plain('set_align_self'),
    alignContent: plain('set_align_content'),
    alignItems: plain('set_align_items'),
    justifyContent: plain('set_justify_content'),

    backgroundColor: list<IColor>('set_background_rgba_color'),
    background: gradient('set_background_linear_gradient_color'),
    borderColor: list<IColor>('set_border_color'),
    borderRadius: given<number>((to, radius) => to.send('set_border_radius', radius, radius)),
    boxShadow: given<IBoxShadow>((to, [h, v, color, blur, spread]) =>
        to.send('set_box_shadow', h, v, blur, spread, ...color),
    ),
    filter: given<IFilter>((to, [kind, h, s, i]) => {
        // Kind 0 is HSI, the kind that the `filter` parser produces.
        if (kind === 0) to.send('set_filter_hsi', h, s, i);
        else console.warn('暂不支持除hsi以外的filter！');
    }),

    backgroundImage: given<string>((to, source) => to.send('set_src', getAtomnumber(source))),
    borderImageSource: given<string>((to, text) => {
        // The text may be wrapped in url( ), which is removed before the lookup. An empty source
        // sends nothing.
        const source = imageSource(text);
        if (source) to.send('set_border_image', getAtomnumber(source));
    }),
    imageClip: given<IClip>((to, clip) => {
        // Keeps the whole tuple on the target, including the unit that `sendClip` drops.
        to._imageClip = clip;
        sendClip(to, 'set_image_clip', clip);
    }),
    borderImageClip: given<IClip>((to, clip) => {
        to._borderImageClip = clip;
        sendClip(to, 'set_border_image_clip', clip);
    }),
    borderImageSlice: given<ISlice>((to, slice) => {
        to._borderImageSlice = slice;
        sendSlice(to, slice);
    }),
    borderImageRepeat: given<IVector2>((to, repeat) => {
        to._borderImageRepeat = repeat;
        to.send('set_border_image_repeat', ...repeat);
    }),

    transform,
    translate,
    translateX,
    translateY,
    rotate,
    scale,
    transformOrigin: given<ILengthVector2>((to, [x, y]) => to.send('transform_origin', ...x, ...y)),
    scrollBehavior: given<string>((to, behavior) => {
        // Recorded on the target without sending a command.
        to._scrollBehavior = behavior;
    }),

    color: onText(list<IColor>('set_text_rgba_color')),
    textGradient: onText(gradient('set_text_linear_gradient_color')),
    textStroke: onText(list<IStroke>('set_text_stroke')),
    textShadow: onText(
        given<ITextShadow>((to, [h, v, color, blur]) => to.send('set_text_shadow', h, v, blur, ...color)),
    ),
    textAlign: onText(plain('set_text_align')),
    textIndent: onText(or('set_text_indent', 0)),
    fontFamily: onText(given<string>((to, family) => to.send('set_font_family', getAtomnumber(family)))),
    fontSize: onText(plain('set_font_size')),
    fontStyle: onText(plain('set_font_style')),
    fontWeight: onText(plain('set_font_weight')),
    letterSpacing: onText(given<ILengthData>((to, [, space]) => to.send('set_letter_spacing', space))),
    lineHeight: onText(given<ILengthData>((to, [, height]) => to.send('set_line_height', height))),
    wordSpacing: onText(plain('set_word_spacing')),
    whiteSpace: onText(plain('set_white_space')),
};

export type StyleProperty = keyof typeof setters;
/**
 * Takes the value type of each property from its setter, so a new entry in `setters` is typed here
 * without further work. Null and undefined are allowed throughout, matching `Setter`.
 */
export type StyleValues = {
    [K in StyleProperty]: (typeof setters)[K] extends Setter<infer V> ? V | null | undefined : never;
};
