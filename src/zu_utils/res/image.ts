import { ZUSYS } from 'zu_sys/index';

const patience = 30000;

/** A picture by its address alone: the table of files need not know it. */
export function imageAt(address: string): Promise<HTMLImageElement> {
    const image = ZUSYS.createImage();
    return new Promise((resolve, reject) => {
        const fail = () => reject(new Error(`no image at ${address}`));
        const timer = setTimeout(fail, patience);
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
