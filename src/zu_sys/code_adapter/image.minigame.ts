import { HTMLElement } from './element.canvas';

/** The constructor returns an image of the host. */
export class HTMLImageElement extends HTMLElement {
    constructor() {
        super();
        // biome-ignore lint/correctness/noConstructorReturn: images can only be made by the host
        return wx.createImage() as unknown as HTMLImageElement;
    }
}
