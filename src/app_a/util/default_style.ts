import { encodeStyle } from 'zu_gui/engine/class_file';
import type { Document } from 'zu_gui/engine/document';
import { Style } from 'zu_gui/engine/style';

/** Font families of the game. The first is the default. */
const families = ['SOURCEHANSANSK-MEDIUM', 'FZZZHONGJW--GB1-0', 'regular-regular'];

/** Suffix of a family's second font file, with the characters that the first screens don't need. */
export const EXTRA_FONT_SUFFIX = '-more';

/** Adds the game's fonts to a document, and sets the default text style. */
export function setDefaultFont(document: Document) {
    for (const family of families) {
        document.addFont(family, 0.1, 0.05);
        document.addFontFace(family, `${family} ${family}${EXTRA_FONT_SUFFIX}`);
        Style.FontFamilyList.push(family);
    }
    document.sheet.setDefaultStyle(encodeStyle({ fontFamily: families[0], fontSize: '18px', fontWeight: '500' }));
}
