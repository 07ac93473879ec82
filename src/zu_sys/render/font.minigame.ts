import { FontSource } from './font_source';

type LoadFont = (...args: string[]) => string | null;

/** A font from a file. Most hosts register it under the family name in the file, which must equal the one in `arg`. */
export class ZuFont extends FontSource {
    protected load(path: string, family: string) {
        const load = wx.loadFont as LoadFont;
        const found = 'hbs' in globalThis ? load(family, `url('${path}')`) : load(path);
        if (!found) throw 'wx.loadFont return null for font-family';
        if (found !== family) throw `wx.loadFont return ${found}, but app expectd ${family}`;
    }
}
