import { ZUSYS } from 'zu_sys/index';

/** A picture by its address alone: the table of files need not know it. */
export function imageAt(address: string): Promise<HTMLImageElement> {
    const image = ZUSYS.createImage();
    return new Promise((resolve, reject) => {
        image.onload = () => resolve(image);
        image.onerror = () => reject(new Error(`no image at ${address}`));
        image.src = address;
    });
}
