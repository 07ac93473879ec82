/** Codes of the GUI engine. Misspelt names are kept for compatibility. */

export enum AlignItems {
    FlexStart = 0,
    FlexEnd = 1,
    Center = 2,
    Baseline = 3,
    Stretch = 4,
}

/**
 * The numbers differ between the alignment types: `Stretch` is 3 here, 4 in `AlignItems` and 5 in
 * `AlignSelf`. A code must not be passed from one type to another.
 */
export enum AlignContent {
    FlexStart = 0,
    FlexEnd = 1,
    Center = 2,
    Stretch = 3,
    SpaceBetween = 4,
    SpaceAround = 5,
}

/**
 * `Auto` takes 0, so the names shared with `AlignItems` are one higher here: `Center` is 3 instead
 * of 2.
 */
export enum AlignSelf {
    Auto = 0,
    FlexStart = 1,
    FlexEnd = 2,
    Center = 3,
    Baseline = 4,
    Stretch = 5,
}

export enum YGDimension {
    YGDimensionWidth = 0,
    YGDimensionHeight = 1,
}

export enum YGDirection {
    YGDirectionInherit = 0,
    YGDirectionLTR = 1,
    YGDirectionRTL = 2,
}

/**
 * `Flex` is 0 and `None` is 1, the reverse of a boolean for "shown". `Element.display` therefore
 * translates booleans instead of passing them on as numbers.
 */
export enum Display {
    Flex = 0,
    None = 1,
}

export enum Edge {
    Left = 0,
    Top = 1,
    Right = 2,
    Bottom = 3,
    Start = 4,
    End = 5,
    Horizontal = 6,
    Vertical = 7,
    All = 8,
}

export enum FlexDirection {
    Row = 0,
    Column = 1,
    RowReverse = 2,
    ColumnReverse = 3,
}

/**
 * `SpaceBetween` is 3 and `SpaceAround` 4 here, one less than in `AlignContent`, which has
 * `Stretch` before them.
 */
export enum JustifyContent {
    FlexStart = 0,
    FlexEnd = 1,
    Center = 2,
    SpaceBetween = 3,
    SpaceAround = 4,
    SpaceEvenly = 5,
}

export enum Overflow {
    Visible = 0,
    Hidden = 1,
    Scroll = 2,
}

export enum PositionType {
    Relative = 0,
    Absolute = 1,
}

/**
 * Not interchangeable with `LengthUnitType`: percent is 2 here and 1 there, and auto is 3 here and
 * 2 there.
 */
export enum YGUnit {
    YGUnitUndefined = 0,
    YGUnitPoint = 1,
    YGUnitPercent = 2,
    YGUnitAuto = 3,
}

export enum EnabledTypes {
    auto = 0,
    none = 1,
    visible = 2,
}

/**
 * First item of a pair of unit and value, as in the scroll translation `[LengthUnitType.Pixel,
 * -40]`.
 */
export enum LengthUnitType {
    Pixel = 0,
    Percent = 1,
    Auto = 2,
}

export enum Opacity {
    Opaque = 0,
    Translucent = 1,
    Transparent = 2,
}

export enum RadialGradientShapes {
    circle = 0,
    ellipse = 1,
}

export enum RadialGradientSize {
    ClosestSide = 0,
    FarthestSide = 1,
    ClosestCorner = 2,
    Farthestcorner = 3,
}

export enum FitTypes {
    None = 0,
    Fill = 1,
    Contain = 2,
    Cover = 3,
    ScaleDown = 4,
}

/**
 * The members are numbered by position, from `FontStyle` 0 to `TransformWillChange` 68. Inserting,
 * removing or moving one shifts the codes after it, so the order is part of the meaning.
 */
export enum UndefinedType {
    FontStyle,
    FontWeight,
    FontSize,
    FontFamily,
    LetterSpacing,
    WordSpacing,
    LineHeight,
    Indent,
    WhiteSpace,
    TextAlign,
    VerticalAlign,
    Color,
    Stroke,
    TextShadow,
    BackgroundColor,
    Image,
    ImageClip,
    ObjectFit,
    BorderImage,
    BorderImageClip,
    BorderImageSlice,
    BorderImageRepeat,
    BorderColor,
    BoxShadow,
    Opacity,
    BorderRadius,
    Filter,
    Width,
    Height,
    /**
     * The shorthand comes first, followed by top, right, bottom and left. `Edge` starts with left
     * instead, so a side's code can't be found by adding an `Edge` value to this one.
     */
    Margin,
    MarginTop,
    MarginRight,
    MarginBottom,
    MarginLeft,
    Padding,
    PaddingTop,
    PaddingRight,
    PaddingBottom,
    PaddingLeft,
    Border,
    BorderTop,
    BorderRight,
    BorderBottom,
    BorderLeft,
    Top,
    Right,
    Bottom,
    Left,
    MinWidth,
    MinHeight,
    MaxWidth,
    MaxHeight,
    FlexBasis,
    FlexShrink,
    FlexGrow,
    PositionType,
    FlexWrap,
    FlexDirection,
    AlignContent,
    AlignItems,
    AlignSelf,
    JustifyContent,
    Display,
    Visibility,
    Enable,
    Overflow,
    ZIndex,
    Transform,
    TransformWillChange,
}

/**
 * `Undefined` has its own number in each text type, for example 3 here, 4 in `TextAlign` and 5 in
 * `WhiteSpace`. `Center` differs too: 0 here and 2 in `TextAlign`.
 */
export enum VerticalAlign {
    Center = 0,
    Top = 1,
    Bootom = 2,
    Undefined = 3,
}

export enum TextDirection {
    Left = 0,
    Right = 1,
    Top = 2,
    Bootom = 3,
    Undefined = 4,
}

export enum TextAlign {
    Left = 0,
    Right = 1,
    Center = 2,
    Justify = 3,
    Undefined = 4,
}

export enum WhiteSpace {
    Normal = 0,
    Nowrap = 1,
    PreWrap = 2,
    Pre = 3,
    PreLine = 4,
    Undefined = 5,
}

export enum FontStyle {
    Normal = 0,
    Ttalic = 1,
    Oblique = 2,
    Undefined = 3,
}

// biome-ignore-start lint/suspicious/noDuplicateEnumValues: some weights have a number and a word
export enum FontWeight {
    One = 100,
    Two = 200,
    Three = 300,
    Four = 400,
    Five = 500,
    Six = 600,
    Seven = 700,
    Eight = 800,
    Nine = 900,
    /**
     * The words from here on repeat numbers from above, so a value doesn't tell which name was
     * used. In the reverse lookup the later name wins: `FontWeight[600]` is "Normal", not "Six".
     */
    Normal = 600,
    Bold = 700,
    Bolder = 900,
    Lighter = 300,
    /**
     * Equal to `Five`, so a comparison can't tell an undefined weight from an explicit 500.
     */
    Undefined = 500,
}
// biome-ignore-end lint/suspicious/noDuplicateEnumValues: some weights have a number and a word

export enum FontSizeType {
    Length = 0,
    Percent = 1,
}

export enum ClipPathBasicShapeType {
    Polygon = 0,
    Circle = 1,
}

export enum ClipPathGeometryBoxType {
    MarginBox = 0,
    BorderBox = 1,
    PaddingBox = 2,
    ContentBox = 3,
}

export enum BorderImageRepeat {
    Stretch = 0,
    Repeat = 1,
    Round = 2,
    Space = 3,
}

/**
 * These small numbers are not the WebGL constants for the same formats, so they can't be passed to
 * a WebGL texture call as they are.
 */
export enum CompressedTexFormat {
    RGBA_ASTC_4x4 = 0,
    RGBA_PVRTC_2BPPV1 = 1,
    RGBA_PVRTC_4BPPV1 = 2,
    RGB_PVRTC_2BPPV1 = 3,
    RGB_PVRTC_4BPPV1 = 4,
    RGB_ETC1 = 5,
    RGB8_ETC2 = 6,
    RGBA8_ETC2_EAC = 7,
}

/**
 * `NoWrap` is 0 and thus falsy; test for undefined, not for truth, to find out whether a value was
 * given.
 */
export enum FlexWrap {
    NoWrap = 0,
    Wrap = 1,
    WrapReverse = 2,
}
