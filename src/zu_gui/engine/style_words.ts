/*
 * Translates CSS keywords into the numbers, booleans and enum values used by the style setters.
 * `words` builds a parser from a table and a fallback, and `wordParsers` holds one parser per
 * property. An unknown word never throws: the parser returns its fallback, and warns if it was
 * given a name. Matching is exact and case-sensitive.
 */
import {
    AlignContent,
    AlignItems,
    AlignSelf,
    Display,
    EnabledTypes,
    FitTypes,
    FlexDirection,
    FlexWrap,
    FontStyle,
    FontWeight,
    JustifyContent,
    Overflow,
    PositionType,
    TextAlign,
    TextDirection,
    VerticalAlign,
    WhiteSpace,
} from './enum';
import { warn } from './style_report';
import { format_space, noValue } from './style_values';

/**
 * Returns a parser for a property whose values are keywords. Any other text gives `other`, with a warning if there is a
 * `name`.
 */
function words<T, E>(table: Record<string, T>, other: E, name?: string, normalised = false) {
    // The returned function keeps the table and the fallback. Where the fallback is undefined, the
    // result counts as absent, and setters made with `given` leave the property as it was. Where
    // it is an enum value, an unknown word actively sets that value.
    return (text: string): T | E => {
        // Normalising collapses runs of white space but doesn't trim, so ' nowrap' still fails to
        // match.
        const word = normalised ? format_space(text) : text;
        // Checks own keys, so a text such as 'constructor' isn't found through the prototype.
        // Testing the looked-up value instead would reject valid entries that are false or 0.
        if (Object.hasOwn(table, word)) return table[word];
        // Shows the original text, not the normalised word. Parsers without a name, such as the
        // one for `display`, fall back silently, so a misspelt keyword there goes unnoticed.
        if (name) warn(`无效 ${name} : ${text}`);
        return other;
    };
}

/**
 * Maps '100' to 100 and so on up to '900'. Weights in between, such as '450', have no entry and
 * give the fallback.
 */
const weights = Object.fromEntries([1, 2, 3, 4, 5, 6, 7, 8, 9].map((n) => [`${n}00`, n * 100]));

/**
 * The keys are property names. When adding one, choose the fallback with care: undefined leaves
 * the property alone, another value overwrites it.
 */
export const wordParsers = {
    display: words({ none: Display.None }, Display.Flex),
    visibility: words({ hidden: false }, true),
    overflow: words({ hidden: true }, false),
    overflowX: words({ hidden: Overflow.Hidden }, Overflow.Visible),
    overflowY: words({ hidden: Overflow.Hidden }, Overflow.Visible),
    oveflowWrap: words({ normal: 1, 'word-break': 2 }, 0),
    position: words({ relative: PositionType.Relative, absolute: PositionType.Absolute }, undefined, 'position'),
    flexDirection: words(
        {
            row: FlexDirection.Row,
            column: FlexDirection.Column,
            'row-reverse': FlexDirection.RowReverse,
            'column-reverse': FlexDirection.ColumnReverse,
        },
        undefined,
        'flexDirection',
    ),
    flexWrap: words(
        { nowrap: FlexWrap.NoWrap, wrap: FlexWrap.Wrap, 'wrap-reverse': FlexWrap.WrapReverse },
        undefined,
        'flexWrap',
    ),
    justifyContent: words(
        {
            'flex-start': JustifyContent.FlexStart,
            'flex-end': JustifyContent.FlexEnd,
            center: JustifyContent.Center,
            'space-between': JustifyContent.SpaceBetween,
            'space-around': JustifyContent.SpaceAround,
            'space-evenly': JustifyContent.SpaceEvenly,
        },
        JustifyContent.FlexStart,
        'justifyContent',
    ),
    alignContent: words(
        {
            'flex-start': AlignContent.FlexStart,
            'flex-end': AlignContent.FlexEnd,
            center: AlignContent.Center,
            stretch: AlignContent.Stretch,
            'space-between': AlignContent.SpaceBetween,
            'space-around': AlignContent.SpaceAround,
        },
        undefined,
        'alignContent',
    ),
    alignItems: words(
        {
            'flex-start': AlignItems.FlexStart,
            'flex-end': AlignItems.FlexEnd,
            center: AlignItems.Center,
            baseline: AlignItems.Baseline,
            stretch: AlignItems.Stretch,
        },
        AlignItems.FlexStart,
        'alignItems',
    ),
    alignSelf: words(
        {
            'flex-start': AlignSelf.FlexStart,
            'flex-end': AlignSelf.FlexEnd,
            center: AlignSelf.Center,
            baseline: AlignSelf.Baseline,
            stretch: AlignSelf.Stretch,
        },
        undefined,
        'alignSelf',
    ),
    whiteSpace: words(
        {
            normal: WhiteSpace.Normal,
            nowrap: WhiteSpace.Nowrap,
            'pre-wrap': WhiteSpace.PreWrap,
            pre: WhiteSpace.Pre,
            'pre-line': WhiteSpace.PreLine,
        },
        WhiteSpace.Undefined,
        'WhiteSpace',
        true,
    ),
    fontStyle: words(
        { normal: FontStyle.Normal, italic: FontStyle.Ttalic, oblique: FontStyle.Oblique },
        FontStyle.Undefined,
        'fontStyle',
    ),
    fontWeight: words(
        {
            ...weights,
            normal: FontWeight.Normal,
            bold: FontWeight.Bold,
            bolder: FontWeight.Bolder,
            lighter: FontWeight.Lighter,
        },
        FontWeight.Undefined,
        'FontWeight',
    ),
    textAlign: words(
        { left: TextAlign.Left, right: TextAlign.Right, center: TextAlign.Center, justify: TextAlign.Justify },
        TextAlign.Undefined,
    ),
    verticalAlign: words(
        { center: VerticalAlign.Center, top: VerticalAlign.Top, bottom: VerticalAlign.Bootom },
        VerticalAlign.Undefined,
    ),
    textDecoration: words(
        {
            left: TextDirection.Left,
            right: TextDirection.Right,
            top: TextDirection.Top,
            bottom: TextDirection.Bootom,
        },
        TextDirection.Undefined,
        'textDecoration',
    ),
    textTransform: words({ left: 1 }, 0),
    objectFit: words(
        {
            none: FitTypes.None,
            fill: FitTypes.Fill,
            contain: FitTypes.Contain,
            cover: FitTypes.Cover,
            'scale-down': FitTypes.ScaleDown,
        },
        FitTypes.None,
        undefined,
        true,
    ),
    // Written by hand because it also accepts an absent text, which `words` doesn't handle.
    pointerEvents(text?: string) {
        if (noValue(text)) return EnabledTypes.auto;
        // Just 'none' is told apart. Any other text, including 'auto', gives `visible`; `auto` is
        // the result for an absent value alone.
        return format_space(text) === 'none' ? EnabledTypes.none : EnabledTypes.visible;
    },
};
