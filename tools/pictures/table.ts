import { SourceError } from 'zu_gui/compile/sections';
import type { Img, ImgMapConfig } from 'zu_gui/ui/imgmap';
import { allowed } from '../widgets/words';

type Texts = [name: string, text: string][];

const percent = (share: number) => `${Number((share * 100).toFixed(6))}%`;

/** Finds pictures of the atlases for styles and templates. */
export class Pictures {
    constructor(private config: ImgMapConfig) {}

    isStill = (name: string) => name in this.config.imgs;
    has = (name: string) => this.isStill(name) || name in this.config.keyFramesMap;

    check(name: string, line: number) {
        if (this.has(name)) return;
        const all = [...Object.keys(this.config.imgs), ...Object.keys(this.config.keyFramesMap)];
        throw new SourceError(`there is no picture ${name}; ${allowed(name, all)}`, line);
    }

    classOf = (name: string) => this.config.imgs[name].clazz;

    /** Returns the styles that draw a picture. Those of stretchable pictures contain no size. */
    styleOf(name: string, line = 0): Texts {
        this.check(name, line);
        const img = this.config.imgs[name];
        if (!img) throw new SourceError(`${name} plays: show it with <img src="${name}">`, line);
        return drawingOf(img, this.config);
    }
}

export function clipOf({ top, left, w, h }: Img, sheet: { w: number; h: number }): number[] {
    return [top / sheet.h, (left + w) / sheet.w, (top + h) / sheet.h, left / sheet.w];
}

export function drawingOf(img: Img, { groups }: Pick<ImgMapConfig, 'groups'>): Texts {
    const sheet = groups[img.groupI!];
    const clip = clipOf(img, sheet).map(percent).join(' ');
    if (!img.slices) {
        const size: Texts = [
            ['width', `${img.w}px`],
            ['height', `${img.h}px`],
        ];
        return [...size, ['backgroundImage', sheet.path], ['imageClip', clip]];
    }
    const slices = img.slices.map((slice, side) => percent(slice / (side % 2 ? img.w : img.h)));
    return [
        ['borderImageSource', sheet.path],
        ['borderImageClip', clip],
        ['borderImageSlice', `${slices.join(' ')} fill`],
    ];
}
