import { fullColourPages, opaque, textures } from 'content/pictures/all';
import type { Picture } from 'content/pictures/picture';
import type { ImgMapConfig } from 'zu_gui/ui/imgmap';
import { hashOf, type Job } from '../build/maker';
import { hashOfSources } from '../build/sources';
import { collect } from './collect';
import { writeConfig } from './config';
import { encode, encodeQuickly, type Kind } from './encode';
import { drawPage, type Page, pack } from './pack';
import { Drawer, type Pixels, TITLE } from './render';
import { makeThumbs } from './thumbs';

const kindOf = (group: string): Kind => (opaque.has(group) ? 'opaque' : fullColourPages.has(group) ? 'full' : 'light');
const endings = { opaque: 'jpg', full: 'png', light: 'png' };

function place(page: Page, path: string, config: ImgMapConfig) {
    const groupI = config.groups.length;
    config.groups.push({ path, w: page.width, h: page.height });
    config.groupsMap[path] = groupI;
    for (const { name, x, y, picture } of page.placed) {
        const { width, height, slices } = picture;
        const img = { groupI, clazz: `img_${name}`, top: y, left: x, w: width, h: height };
        config.imgs[name] = slices ? { ...img, borderSlice: true, slices } : img;
    }
}

/** Draws all pictures. Textures become files of their own, all others are packed into atlas pages. */
export async function make(job: Job) {
    const { groups, names, missing } = collect();
    if (missing.length) {
        const hint = '"npm run pictures" photographs those of 3D models';
        job.warn(`${missing.length} pictures are still to be drawn (${hint}): ${missing.join(', ')}`);
    }
    const tools = hashOfSources([TITLE, ...['render', 'pack', 'encode'].map((name) => `tools/pictures/${name}.ts`)]);
    const drawer = new Drawer(job, [...Object.values(groups), textures].flatMap(Object.values<Picture>), tools);
    /** Writes an image file and returns its content. Calls `draw` only if the image isn't cached. */
    const write = async (path: string, kind: Kind, shows: Page | Picture, draw: () => Promise<Pixels>) => {
        const by = (way: typeof encode) => async () => way(await draw(), kind);
        const key = hashOf(tools, kind, JSON.stringify(shows));
        const content = await job.cached(key, by(encode), by(encodeQuickly));
        await job.write(path, content);
        return content;
    };

    const config: ImgMapConfig = { imgs: {}, groups: [], groupsMap: {}, keyFramesMap: {} };
    const pages: Promise<Buffer>[] = [];
    for (const [group, pictures] of Object.entries(groups)) {
        const kind = kindOf(group);
        for (const [index, page] of pack(pictures).entries()) {
            const path = `psd/${group}${index || ''}.${endings[kind]}`;
            pages.push(write(path, kind, page, () => drawPage(page, drawer.draw)));
            place(page, path, config);
        }
    }
    const others = Object.entries(textures).map(([name, picture]) => {
        const kind = kindOf(name);
        return write(`res_3d/images/${name}.${endings[kind]}`, kind, picture, () => drawer.draw(picture));
    });
    await Promise.allSettled([...pages, ...others]);
    await drawer.close();
    await Promise.all(others);
    await makeThumbs(job, config, await Promise.all(pages));
    await writeConfig(job, config, names);
}
