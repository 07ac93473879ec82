type LoadFont = (...args: string[]) => string | null;

/** A font from a file. Setting `src` makes it known to the host under its own family, which must be the one in `arg`. */
export class ZuFont {
    arg?: { family?: string };
    onload?: () => void;
    onerror?: (reason: unknown) => void;
    private loadedFamily = '';
    private path = '';

    get family() {
        return this.loadedFamily;
    }

    get src() {
        return this.path;
    }

    set src(path: string) {
        this.path = path;
        // An empty path only lets go of the font.
        if (!path) return;
        try {
            this.load();
        } catch (reason) {
            console.warn(reason);
            this.onerror?.(reason);
            return;
        }
        this.onload?.();
    }

    private load() {
        const family = this.arg?.family;
        if (!family) throw 'ZuFont set src failed, arg.family not set yet';
        const load = wx.loadFont as LoadFont;
        const found = 'hbs' in globalThis ? load(family, `url('${this.path}')`) : load(this.path);
        if (!found) throw 'wx.loadFont return null for font-family';
        if (found !== family) throw `wx.loadFont return ${found}, but app expectd ${family}`;
        this.loadedFamily = family;
    }
}
