// Canvases and images for games that run in a worker.

type Listener = (event: unknown) => void;

const { createImageBitmap, OffscreenCanvas, Blob } = self;

/** Removes `addEventListener` from a canvas: on hosts without a page, canvases don't have it. */
export const bare = <T extends object>(canvas: T) => Object.assign(canvas, { addEventListener: undefined });

export const makeCanvas = () => bare(new OffscreenCanvas(1, 1)) as unknown as HTMLCanvasElement;

/**
 * Returns a stand-in for an image that loads from `src`. It is a canvas, since WebGL accepts one as a texture and it
 * can be filled after its creation, unlike an `ImageBitmap`.
 */
export const imageOf = (read: (path: string) => Promise<BlobPart>) => {
    const image = bare(new OffscreenCanvas(1, 1)) as OffscreenCanvas &
        Record<'onload' | 'onerror', Listener | undefined>;
    let source = '';
    const load = async () => {
        const bitmap = await createImageBitmap(new Blob([await read(source)]));
        Object.assign(image, { width: bitmap.width, height: bitmap.height });
        image.getContext('2d')!.drawImage(bitmap, 0, 0);
    };
    Object.defineProperty(image, 'src', {
        get: () => source,
        set(value: string) {
            source = value;
            if (!value) return;
            load().then(
                () => image.onload?.({}),
                (error) => image.onerror?.(error),
            );
        },
    });
    return image as unknown as HTMLImageElement;
};
