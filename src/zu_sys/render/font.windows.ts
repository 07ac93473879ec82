const loadTime = 5000;

/** A font from an address. Setting `src` loads it under the family in `arg`. */
export class ZuFont {
    arg?: { family?: string };
    onload?: () => void;
    onerror?: (reason: unknown) => void;
    private loadedFamily = '';
    private url = '';

    get family() {
        return this.loadedFamily;
    }

    get src() {
        return this.url;
    }

    set src(url: string) {
        this.url = url;
        // An empty address only lets go of the font.
        if (!url) return;
        this.load().then(
            () => this.onload?.(),
            (reason) => this.onerror?.(reason),
        );
    }

    /** The runtime knows a font as soon as it is loaded. */
    private async load() {
        if (typeof FontFace === 'undefined') throw '运行环境不支持 FontFace!';
        const family = this.arg?.family;
        if (!family) throw new Error('a font needs a family');
        let timer: ReturnType<typeof setTimeout> | undefined;
        const tooLate = new Promise<never>((_resolve, reject) => {
            timer = setTimeout(() => reject(new Error('load font timeout')), loadTime);
        });
        const loading = new FontFace(family, `url(${this.url})`).load();
        await Promise.race([loading, tooLate]).finally(() => clearTimeout(timer));
        this.loadedFamily = family;
    }
}
