const FONT_TIMEOUT_MS = 5000;

/** Base class of fonts on all hosts. Setting `src` loads the font under the family in `arg`. */
export abstract class FontSource {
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
        if (!path) return;
        this.open(path).then(
            () => this.onload?.(),
            (reason) => {
                console.warn(reason);
                this.onerror?.(reason);
            },
        );
    }

    protected abstract load(path: string, family: string): unknown;

    private async open(path: string) {
        const family = this.arg?.family;
        if (!family) throw 'ZuFont set src failed, arg.family not set yet';
        await this.load(path, family);
        this.loadedFamily = family;
    }
}

export const makeFace = (url: string, family: string) => {
    if (typeof FontFace === 'undefined') throw '运行环境不支持 FontFace!';
    return new FontFace(family, `url(${url})`);
};

/** Rejects with `reason` if the font isn't loaded within `FONT_TIMEOUT_MS`. */
export const withTimeout = (loading: Promise<unknown>, reason: unknown) => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const tooLate = new Promise<never>((_resolve, reject) => {
        timer = setTimeout(() => reject(reason), FONT_TIMEOUT_MS);
    });
    return Promise.race([loading, tooLate]).finally(() => clearTimeout(timer));
};
