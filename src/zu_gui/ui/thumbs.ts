import type { KeyFrame } from 'zu_gui/engine/animation_tools';
import type { Document } from 'zu_gui/engine/document';
import type { TextureArgs } from 'zu_gui/engine/gui_lib';
import { loadTexture } from 'zu_gui/res/res_mgr';

/** Replaces the value of a keyframe temporarily, and stores the original in the same keyframe. */
export function swap(frame: KeyFrame, value: unknown) {
    frame[2] = frame[1];
    frame[1] = value;
}

export function restore(frame: KeyFrame) {
    frame[1] = frame[2];
    frame[2] = undefined;
}

/** Loads a thumbnail image, which is never released, and returns the texture's handle. */
export async function loadThumb(document: Document, path: string): Promise<number> {
    let handle = 0;
    await loadTexture(path, (...[alpha, format, , , width, height, pixels, bytes]: TextureArgs) => {
        handle = document.createTextureRes(path, width, height, pixels, alpha, format, bytes);
    });
    return handle;
}
