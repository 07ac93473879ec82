import { encodeStyle } from 'zu_gui/engine/class_file';
import type { Document } from 'zu_gui/engine/document';
import { Style } from 'zu_gui/engine/style';

/** Titles and buttons are set in the second, everything else in the first. */
const families = ['SOURCEHANSANSK-MEDIUM', 'FZZZHONGJW--GB1-0', 'regular-regular'];

/** Under this ending a family's second file is known, with the letters that nobody reads at first. */
export const MORE = '-more';

/** Gives a document the game's fonts, and the style of what names none. */
export function setDefaultFont(document: Document) {
    for (const family of families) {
        document.addFont(family, 0.1, 0.05);
        document.addFontFace(family, `${family} ${family}${MORE}`);
        Style.FontFamilyList.push(family);
    }
    document.sheet.setDefaultStyle(encodeStyle({ fontFamily: families[0], fontSize: '18px', fontWeight: '500' }));
}
