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
        this.load().then(
            () => this.onload?.(),
            (reason) => this.onerror?.(reason),
        );
    }

    private async load() {
        if (typeof FontFace === 'undefined') throw '运行环境不支持 FontFace!';
        const family = this.arg?.family;
        if (!family) throw new Error('a font needs a family');
        const face = new FontFace(family, `url(${this.url})`);
        this.loadedFamily = family;
        document.fonts.add(face);
        let timer: ReturnType<typeof setTimeout> | undefined;
        const tooLate = new Promise<never>((_resolve, reject) => {
            timer = setTimeout(() => reject('loadFont failed: wait long time'), loadTime);
        });
        const loading = face.load().catch((reason) => {
            document.fonts.delete(face);
            throw reason;
        });
        await Promise.race([loading, tooLate]).finally(() => clearTimeout(timer));
    }
}
