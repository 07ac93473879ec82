import { frameAnimations } from 'content/pictures/all';
import type { ImgMapConfig } from 'zu_gui/ui/imgmap';
import { collect } from './collect';
import { Pictures } from './table';

/** Returns names and sizes of the atlas pictures without drawing them, which suffices to check references. */
export function listPictures(): Pictures {
    const { groups, names } = collect();
    const config: ImgMapConfig = { imgs: {}, groups: [{ path: 'none', w: 1, h: 1 }], groupsMap: {}, keyFramesMap: {} };
    for (const [name, { width, height, slices }] of Object.values(groups).flatMap((group) => Object.entries(group))) {
        config.imgs[name] = { groupI: 0, clazz: name, top: 0, left: 0, w: width, h: height, slices };
    }
    for (const name of Object.values(frameAnimations).flatMap(Object.keys))
        config.keyFramesMap[name] = { animation: name };
    for (const [name, real] of Object.entries(names)) config.imgs[name] = config.imgs[real];
    return new Pictures(config);
}
