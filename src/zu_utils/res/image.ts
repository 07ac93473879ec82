import { ZUSYS } from 'zu_sys/index';

const IMAGE_TIMEOUT_MS = 30000;

/** A picture by its address alone: the table of files need not know it. */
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
