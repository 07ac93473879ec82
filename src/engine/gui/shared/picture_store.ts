import type { ResMgr, ResRef } from 'engine/cache/res_mgr';
import type { Picture } from './picture';
import type { Pictures } from './surface';

/** A loaded picture: a decoded image, or one level of a compressed texture with its `format`. */
export type Pixels = {
    alpha: boolean;
    format: number;
    width: number;
    height: number;
    data: unknown;
    bytes: number;
};

export interface Uploader {
    upload(pixels: Pixels): unknown;
    blank(width: number, height: number, old: unknown): unknown;
    release(handle: unknown): void;
}

export type Request = (source: string, done: (pixels: Pixels) => void, fail: (reason: unknown) => void) => void;

/** Repeats `ask` until it succeeds or nobody wants the thing any more. */
export type KeepAsking = (
    ask: () => Promise<void>,
    isWanted: () => boolean,
    failed: (reason: unknown) => void,
) => Promise<void>;

type Slot = { users: number; hold?: ResRef<Picture>; asked: boolean };

/** The cache's group of pictures; its other groups belong to others. */
export const PICTURES = 0;

/** The pictures that nodes show. What is in use stays; the rest is the cache's to keep or drop. */
export class PictureStore implements Pictures {
    epoch = 0;
    private slots = new Map<string, Slot>();

    constructor(
        private cache: ResMgr,
        /** The cache knows pictures by number. */
        private keyOf: (source: string) => number,
        private gpu: Uploader,
        private request: Request,
        private keepAsking: KeepAsking,
        private report: (source: string, reason: unknown) => void,
    ) {}

    hold(source: string, before: string) {
        if (source === before) return;
        if (source) {
            const slot = this.slots.get(source);
            if (slot) slot.users++;
            else this.slots.set(source, { users: 1, asked: false });
        }
        const old = before && this.slots.get(before);
        if (!old || --old.users > 0) return;
        old.hold?.free();
        this.slots.delete(before);
    }

    get(source: string): Picture | undefined {
        const slot = this.slots.get(source);
        if (!slot) return undefined;
        slot.hold ??= this.cached(source);
        if (!slot.hold && !slot.asked) this.ask(source, slot);
        return slot.hold?.link.data;
    }

    has(source: string) {
        if (this.slots.get(source)?.hold) return true;
        const hold = this.cached(source);
        hold?.free();
        return hold !== undefined;
    }

    /** Enters a picture that was loaded elsewhere. The caller frees the hold when it is done with it. */
    add(source: string, pixels: Pixels): ResRef<Picture> {
        const known = this.cached(source);
        if (known) return known;
        const { width, height, bytes } = pixels;
        const handle = this.gpu.upload(pixels);
        this.epoch++;
        return this.cache.create<Picture>(PICTURES, this.keyOf(source), bytes, {
            data: { handle, width, height },
            destroy: () => this.gpu.release(handle),
        });
    }

    /** Gives a picture that is here other pixels. Its handle stays the same, so whatever shows it goes on. */
    renew(source: string, pixels: Pixels) {
        const hold = this.cached(source);
        if (!hold) return;
        const picture = hold.link.data;
        this.gpu.release(picture.handle);
        Object.assign(picture.handle as object, this.gpu.upload(pixels));
        Object.assign(picture, { width: pixels.width, height: pixels.height });
        hold.free();
    }

    private cached(source: string) {
        return this.cache.get<Picture>(PICTURES, this.keyOf(source));
    }

    private ask(source: string, slot: Slot) {
        slot.asked = true;
        const isWanted = () => this.slots.get(source) === slot && !slot.hold;
        const load = () =>
            new Promise<void>((done, fail) => {
                const take = (pixels: Pixels) => {
                    if (isWanted()) slot.hold = this.add(source, pixels);
                    done();
                };
                this.request(source, take, fail);
            });
        // It ends with a failure only when nobody shows the picture any more.
        this.keepAsking(load, isWanted, (reason) => this.report(source, reason)).catch(() => {});
    }
}
