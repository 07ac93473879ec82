import { ZUSYS } from 'zu_sys/index';

const IMAGE_TIMEOUT_MS = 30000;

/** Loads an image from a URL, even if the dependency table doesn't list it. */
export function loadImageAt(address: string): Promise<HTMLImageElement> {
    const image = ZUSYS.createImage();
    return new Promise((resolve, reject) => {
        const fail = () => reject(new Error(`no image at ${address}`));
        const timer = setTimeout(fail, IMAGE_TIMEOUT_MS);
        image.onload = () => {
            clearTimeout(timer);
            resolve(image);
        };
        image.onerror = () => {
            clearTimeout(timer);
            fail();
        };
        image.src = address;
    });
}
