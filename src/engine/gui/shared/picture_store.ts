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

/** Repeats `attempt` until it succeeds or `isWanted` returns false. */
export type Retry = (
    attempt: () => Promise<void>,
    isWanted: () => boolean,
    onFirstError: (reason: unknown) => void,
) => Promise<void>;

type Slot = { users: number; hold?: ResRef<Picture>; isRequested: boolean };

/** Cache group of the pictures. Other groups of the cache contain other resources. */
export const PICTURES = 0;

/** Loads the pictures of nodes. Pictures in use stay loaded; the cache decides about the others. */
export class PictureStore implements Pictures {
    epoch = 0;
    private slots = new Map<string, Slot>();

    constructor(
        private cache: ResMgr,
        /** Returns the numeric key of a picture in the cache. */
        private keyOf: (source: string) => number,
        private gpu: Uploader,
        private request: Request,
        private retry: Retry,
        private report: (source: string, reason: unknown) => void,
    ) {}

    hold(source: string, before: string) {
        if (source === before) return;
        if (source) {
            const slot = this.slots.get(source);
            if (slot) slot.users++;
            else this.slots.set(source, { users: 1, isRequested: false });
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
        if (!slot.hold && !slot.isRequested) this.load(source, slot);
        return slot.hold?.link.data;
    }

    has(source: string) {
        if (this.slots.get(source)?.hold) return true;
        const hold = this.cached(source);
        hold?.free();
        return hold !== undefined;
    }

    /** Adds a loaded picture to the cache. The caller must free the returned reference. */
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

    /** Replaces the pixels of a loaded picture. The handle stays valid for the nodes that show it. */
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

    private load(source: string, slot: Slot) {
        slot.isRequested = true;
        const isWanted = () => this.slots.get(source) === slot && !slot.hold;
        const attempt = () =>
            new Promise<void>((done, fail) => {
                const take = (pixels: Pixels) => {
                    if (isWanted()) slot.hold = this.add(source, pixels);
                    done();
                };
                this.request(source, take, fail);
            });
        // Rejects only if the load isn't needed any more.
        this.retry(attempt, isWanted, (reason) => this.report(source, reason)).catch(() => {});
    }
}
