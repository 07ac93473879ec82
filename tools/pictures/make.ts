import { opaque, precious, textures } from 'content/pictures/all';
import type { ImgMapConfig } from 'zu_gui/ui/imgmap';
import { hashOf, type Job } from '../build/maker';
import { collect, type Group } from './collect';
import { writeConfig } from './config';
import { encode } from './encode';
import { type Page, pack } from './pack';
import { Drawer, type Pixels } from './render';

const kindOf = (group: string) => (opaque.has(group) ? 'opaque' : precious.has(group) ? 'full' : 'light');
const endings = { opaque: 'jpg', full: 'png', light: 'png' };

function place(page: Page, path: string, pictures: Group, config: ImgMapConfig) {
    const groupI = config.groups.length;
    config.groups.push({ path, w: page.width, h: page.height });
    config.groupsMap[path] = groupI;
    for (const { name, x, y, pixels } of page.placed) {
        const { slices } = pictures[name];
        const img = { groupI, clazz: `img_${name}`, top: y, left: x, w: pixels.width, h: pixels.height };
        config.imgs[name] = slices ? { ...img, borderSlice: true, slices } : img;
    }
}

/** Draws all pictures and lays them on pages. */
export async function make(job: Job) {
    const { groups, names, missing } = collect();
    if (missing.length) job.warn(`${missing.length} pictures are still to be drawn: ${missing.join(', ')}`);
    const drawer = await Drawer.open(job, [...Object.values(groups), textures].flatMap(Object.values<Group[string]>));
    const write = async (path: string, picture: Pixels, kind: ReturnType<typeof kindOf>) => {
        const key = `${kind} ${picture.width} ${picture.height} ${hashOf(picture.data)}`;
        await job.write(path, await job.cached(key, () => encode(picture, kind)));
    };

    const config: ImgMapConfig = { imgs: {}, groups: [], groupsMap: {}, keyFramesMap: {} };
    for (const [group, pictures] of Object.entries(groups)) {
        const drawn = new Map<string, Pixels>();
        for (const [name, picture] of Object.entries(pictures)) drawn.set(name, await drawer.draw(picture));
        const kind = kindOf(group);
        for (const [index, page] of pack(drawn).entries()) {
            const path = `psd/${group}${index || ''}.${endings[kind]}`;
            await write(path, page, kind);
            place(page, path, pictures, config);
        }
    }
    for (const [name, picture] of Object.entries(textures)) {
        const kind = kindOf(name);
        await write(`res_3d/images/${name}.${endings[kind]}`, await drawer.draw(picture), kind);
    }
    await drawer.close();
    await writeConfig(job, config, names);
}
