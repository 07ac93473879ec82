/*
 * Translates style commands with plain arguments into changes of the GUI engine's properties. A
 * few small factories each fix a property name, and often a unit, and return a function from
 * arguments to a list of changes. Nothing is written to a node here: the caller applies the list,
 * and passes in a function for reading current values, which only the adding commands use. Lengths
 * are pairs of unit and number.
 */
import { AUTO } from 'engine/gui/shared/flex';
import type { Values } from 'engine/gui/shared/props';
import { getAtom } from 'zu_utils/wasm/atom';
import { Edge, LengthUnitType } from './enum';

const { Pixel, Percent } = LengthUnitType;

/** A property of the GUI engine, with its new values. */
export type Change = [name: string, values: Values];
/** Returns the values that earlier commands have set, or the initial ones. */
export type Now = (name: string) => Values;

/**
 * With `never` as the type of the arguments, functions with different argument lists all fit this
 * type.
 */
type Command = (args: never, now: Now) => Change[];
type Numbers = readonly number[];

/**
 * Start and End are fixed to left and right, whatever the direction of the text. The names are
 * capitalised because they usually follow a prefix. An edge that isn't listed makes the command
 * throw.
 */
const sides: Record<number, string[]> = {
    [Edge.Left]: ['Left'],
    [Edge.Top]: ['Top'],
    [Edge.Right]: ['Right'],
    [Edge.Bottom]: ['Bottom'],
    [Edge.Start]: ['Left'],
    [Edge.End]: ['Right'],
    [Edge.Horizontal]: ['Left', 'Right'],
    [Edge.Vertical]: ['Top', 'Bottom'],
    [Edge.All]: ['Left', 'Top', 'Right', 'Bottom'],
};

/** Converts the argument, the atom of a text, back to the text. */
const text = (name: string) => (args: Numbers) => [[name, [getAtom(args[0])[1]]]] as Change[];
/**
 * The command's arguments become the values directly, so their number and order must be those that
 * the property expects.
 */
const asIs = (name: string) => (args: Values) => [[name, args]] as Change[];
/**
 * Automatic sizes come without a number, so 0 fills the second place: `set_width_auto` gives width
 * [AUTO, 0].
 */
const size = (name: string, unit: number) => (args: Numbers) => [[name, [unit, args[0] ?? 0]]] as Change[];
/**
 * Takes the edge first and then the value, and makes one change per side. `set_margin` with
 * `Edge.Horizontal` and 8 sets marginLeft and marginRight to [Pixel, 8].
 */
const edges = (prefix: string, unit: number) => (args: Numbers) =>
    sides[args[0]].map((side) => {
        // Positions have no prefix, so their properties are plain lower-case names such as "left".
        const name = prefix ? prefix + side : side.toLowerCase();
        // Border widths are stored without a unit, unlike all other edges.
        return [name, prefix === 'border' ? [args[1]] : [unit, args[1] ?? 0]] as Change;
    });

/** Translations and rotations are added to the current values. `at` is the index of the value to change. */
const add = (name: string, at: number) => (args: Numbers, now: Now) => {
    // The copy matters: `now` can return the initial values, which are shared by all nodes, and
    // adding to them in place would change them for every node.
    const values = [...now(name)] as number[];
    // Only one value changes. `transform_translate_x_percent` adds to the second, so the absolute
    // part at index 0 stays as it was.
    values[at] += args[0];
    return [[name, values]] as Change[];
};

/**
 * Puts the first argument and the items of the second into one flat list: 90 and [1, 2] become
 * [90, 1, 2]. `Array.from` also accepts typed arrays.
 */
const gradient = (name: string) => (args: readonly [number, ArrayLike<number>]) =>
    [[name, [args[0], ...Array.from(args[1])]]] as Change[];

/** Commands that style a node, with the properties that they change. Class sheets contain these properties. */
export const styleCommands = {
    set_width: size('width', Pixel),
    set_width_percent: size('width', Percent),
    set_width_auto: size('width', AUTO),
    set_height: size('height', Pixel),
    set_height_percent: size('height', Percent),
    set_height_auto: size('height', AUTO),
    set_min_width: size('minWidth', Pixel),
    set_min_width_percent: size('minWidth', Percent),
    set_min_height: size('minHeight', Pixel),
    set_min_height_percent: size('minHeight', Percent),
    set_max_width: size('maxWidth', Pixel),
    set_max_width_percent: size('maxWidth', Percent),
    set_max_height: size('maxHeight', Pixel),
    set_max_height_percent: size('maxHeight', Percent),
    set_margin: edges('margin', Pixel),
    set_margin_percent: edges('margin', Percent),
    set_margin_auto: edges('margin', AUTO),
    set_padding: edges('padding', Pixel),
    set_padding_percent: edges('padding', Percent),
    set_border: edges('border', Pixel),
    set_position: edges('', Pixel),
    set_position_percent: edges('', Percent),

    set_position_type: asIs('position'),
    set_display: asIs('display'),
    set_visibility: asIs('visibility'),
    set_overflow: asIs('overflow'),
    set_opacity: asIs('opacity'),
    set_zindex: asIs('zIndex'),
    set_enable: asIs('enable'),
    set_flex_direction: asIs('flexDirection'),
    set_flex_wrap: asIs('flexWrap'),
    set_flex_grow: asIs('flexGrow'),
    set_flex_shrink: asIs('flexShrink'),
    set_align_self: asIs('alignSelf'),
    set_align_content: asIs('alignContent'),
    set_align_items: asIs('alignItems'),
    set_justify_content: asIs('justifyContent'),

    // Since translations and rotations add up, a caller that wants to set a transform clears it
    // first. Afterwards these properties count as the node's own, so the next translation starts
    // from 0. The origin of the transform is not reset.
    clear_transform: () => [
        ['translateX', [0, 0]],
        ['translateY', [0, 0]],
        ['rotate', [0]],
        ['scale', [1, 1]],
    ],
    transform_translate_x: add('translateX', 0),
    transform_translate_y: add('translateY', 0),
    transform_translate_x_percent: add('translateX', 1),
    transform_translate_y_percent: add('translateY', 1),
    transform_rotate: add('rotate', 0),
    transform_scale: asIs('scale'),
    transform_origin: asIs('transformOrigin'),

    set_background_rgba_color: asIs('backgroundColor'),
    set_background_linear_gradient_color: gradient('background'),
    set_box_shadow: asIs('boxShadow'),
    set_border_radius: asIs('borderRadius'),
    set_border_color: asIs('borderColor'),
    set_src: text('backgroundImage'),
    set_image_clip: asIs('imageClip'),
    set_object_fit: asIs('objectFit'),
    set_filter_hsi: asIs('filter'),
    set_border_image: text('borderImageSource'),
    set_border_image_clip: asIs('borderImageClip'),
    set_border_image_slice: asIs('borderImageSlice'),
    set_border_image_repeat: asIs('borderImageRepeat'),

    set_text_rgba_color: asIs('color'),
    set_text_linear_gradient_color: gradient('textGradient'),
    set_text_stroke: asIs('textStroke'),
    set_text_shadow: asIs('textShadow'),
    set_text_align: asIs('textAlign'),
    set_text_indent: asIs('textIndent'),
    set_font_family: text('fontFamily'),
    set_font_size: asIs('fontSize'),
    set_font_style: asIs('fontStyle'),
    set_font_weight: asIs('fontWeight'),
    set_letter_spacing: asIs('letterSpacing'),
    set_line_height: asIs('lineHeight'),
    set_word_spacing: asIs('wordSpacing'),
    set_white_space: asIs('whiteSpace'),
} satisfies Record<string, Command>;

/**
 * The exact names are available because `satisfies` checks the table without widening its keys to
 * string.
 */
export type StyleCommand = keyof typeof styleCommands;
