/** Codes of the style properties in keyframe files. `FrameClassKeys` repeats some of them. */
const codes =
    'alignContent a alignItems b alignSelf c background d backgroundColor e borderColor f borderImage g ' +
    'borderRadius h borderWidth i bottom j boxShadow k color l direction m display n flexBasis o flexDirection p ' +
    'flexGrow q flexShrink r flexWrap s fontFamily t fontSize u fontStyle v fontVariant w fontWeight x height y ' +
    'justifyContent z left a0 letterSpacing a1 lineGradient a2 lineHeight a3 margin a4 marginBottom a5 marginLeft a6 ' +
    'marginRight a7 marginTop a8 maxHeight a9 maxWidth b0 minHeight b1 minWidth b2 opacity b3 oveflowWrap b8 ' +
    'overflow b9 padding c0 paddingBottom c1 paddingLeft c2 paddingRight c3 paddingTop c4 position c5 right c7 ' +
    'rotate c8 scale c9 scroll d0 textAlign d1 textContent d2 textDecoration d3 textIndent d4 textShadow d6 ' +
    'textTransform d7 top d8 transform d9 transformOrigin e0 translate e1 translateX e2 translateY e3 visibility e6 ' +
    'whiteSpace e7 width e8 wordSpacing e9 zIndex f0 textGradient f1 textStroke f2 pointerEvents f3 objectFit f4 ' +
    'animation animation borderImageSource border-image-source borderImageClip borderImageClip ' +
    'borderImageRepeat borderImageRepeat borderImageSlice border-image-slice imageClip imageClip ' +
    'scrollBehavior scrollBehavior';

/** Codes by name, and names by code. */
export const StyleMap: Record<string, string> = {};

/** Adds the reverse entries, from code to name. */
export function StyleReflectMap(map: Record<string, string>) {
    // Changes the map in place. `Object.entries` has already copied the pairs, so the entries
    // added here aren't visited by the loop. If two names had the same code, the later name would
    // win.
    for (const [name, code] of Object.entries(map)) map[code] = name;
}

/**
 * Names and codes alternate, separated by exactly one space. A missing or doubled space, also
 * where two string pieces are joined, would shift the pairs that follow.
 */
const words = codes.split(' ');
// The first step stores `alignContent` with the value `a`; the reverse entry, `a` with the value
// `alignContent`, comes from the call below, which therefore has to run after this loop.
for (let i = 0; i < words.length; i += 2) StyleMap[words[i]] = words[i + 1];
StyleReflectMap(StyleMap);
