import { readFileSync } from 'node:fs';
import { films, icons, names, opaque, pictures } from 'content/pictures/all';
import { type Film, type Picture, type StickerLook, sticker } from 'content/pictures/picture';
import { wanted } from 'content/pictures/wanted';
import { tablePictures } from 'content/tables/pictures';
import sharp from 'sharp';
import { Animation } from 'zu_gui/engine/animation_tools';
import { encodeClassSheet, type StyleTexts } from 'zu_gui/engine/class_file';
import type { ImgMapConfig } from 'zu_gui/ui/imgmap';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import type { Job } from '../build/maker';
import { type Page, pack } from './pack';
import { Drawer, type Pixels } from './render';
import { standIn } from './stand_in';
import { clipOf, drawingOf } from './table';

type Emoji = {
    icons: Record<string, { body: string; width?: number; height?: number }>;
    width?: number;
    height?: number;
};

function drawIcons(): Record<string, Picture> {
    const set = JSON.parse(readFileSync('node_modules/@iconify-json/fluent-emoji/icons.json', 'utf8')) as Emoji;
    const draw = ([source, look]: [string, StickerLook?]) => {
        const { body, width = set.width, height = set.height } = set.icons[source];
        return sticker(`<svg width="256" height="256" viewBox="0 0 ${width} ${height}">${body}</svg>`, look);
    };
    return Object.fromEntries(Object.entries(icons).map(([name, icon]) => [name, draw(icon)]));
}

const UNKNOWN_SIZE: [number, number] = [160, 160];

/** What tables or screens ask for and nobody has drawn. */
function findMissing(drawn: Set<string>): Record<string, [number, number]> {
    const missing = tablePictures().filter((name) => !drawn.has(name));
    const sizes = { ...Object.fromEntries(missing.map((name) => [name, UNKNOWN_SIZE])), ...wanted };
    return Object.fromEntries(Object.entries(sizes).filter(([name]) => !drawn.has(name)));
}

const frameName = (film: string, index: number) => `${film}/${index}`;
const framesOf = (group: Record<string, Film> = {}) =>
    Object.entries(group).flatMap(([name, { frames }]) =>
        frames.map((frame, i): [string, Picture] => [frameName(name, i), frame]),
    );

async function writePage(job: Job, path: string, { width, height, data }: Page) {
    const key = `${path} ${width} ${height} ${murmurhash3_32s(data.toString('latin1'))}`;
    const image = sharp(data, { raw: { width, height, channels: 4 } });
    const packed = path.endsWith('.jpg')
        ? image.flatten().jpeg({ quality: 86, mozjpeg: true })
        : image.png({ compressionLevel: 9, adaptiveFiltering: true });
    await job.write(path, await job.cached(key, () => packed.toBuffer()));
}

/** Draws all pictures, lays them on pages, and tells the game where each one lies. */
export async function make(job: Job) {
    const groups: Record<string, Record<string, Picture>> = { ...pictures };
    groups.common = { ...groups.common, ...drawIcons() };
    const drawn = new Set([...Object.values(groups), ...Object.values(films), names].flatMap(Object.keys));
    const missing = findMissing(drawn);
    groups.missing = Object.fromEntries(Object.entries(missing).map(([name, size]) => [name, standIn(name, size)]));
    const count = Object.keys(missing).length;
    if (count) job.warn(`${count} pictures are still to be drawn: ${Object.keys(missing).join(', ')}`);

    const config: ImgMapConfig = { imgs: {}, groups: [], groupsMap: {}, keyFramesMap: {} };
    const all = Object.entries(groups).map(
        ([group, own]) => [group, { ...own, ...Object.fromEntries(framesOf(films[group])) }] as const,
    );
    const drawer = await Drawer.open(
        job,
        all.flatMap(([, own]) => Object.values(own)),
    );
    for (const [group, own] of all) {
        const pixels = new Map<string, Pixels>();
        for (const [name, picture] of Object.entries(own)) pixels.set(name, await drawer.draw(picture));
        for (const [index, page] of pack(pixels).entries()) {
            const path = `psd/${group}${index || ''}.${opaque.has(group) ? 'jpg' : 'png'}`;
            await writePage(job, path, page);
            config.groupsMap[path] = config.groups.length;
            for (const { name, x, y, pixels: size } of page.placed) {
                const { slices } = own[name];
                const place = { top: y, left: x, w: size.width, h: size.height };
                const stretches = slices && { borderSlice: true, slices };
                config.imgs[name] = { groupI: config.groups.length, clazz: `img_${name}`, ...place, ...stretches };
            }
            config.groups.push({ path, w: page.width, h: page.height });
        }
    }
    await drawer.close();
    await writeConfig(job, config);
}

async function writeConfig(job: Job, config: ImgMapConfig) {
    const { imgs, groups } = config;
    const classes = new Map<string, StyleTexts>();
    for (const img of Object.values(imgs)) classes.set(img.clazz, Object.fromEntries(drawingOf(img, config)));
    const keyframes: Record<string, Animation> = {};
    for (const [name, { frames, duration }] of Object.values(films).flatMap(Object.entries<Film>)) {
        const played = new Animation(name);
        frames.forEach((_frame, i) => {
            const img = imgs[frameName(name, i)];
            const clip = clipOf(img, groups[img.groupI!]).map((share) => `${share * 100}%`);
            played.add(i / frames.length, 'backgroundImage', groups[img.groupI!].path);
            played.add(i / frames.length, 'imageClip', clip.join(' '));
        });
        keyframes[name] = played;
        config.keyFramesMap[name] = { animation: `${name} ${duration}ms step 0ms infinite normal none` };
        classes.set(name, { width: `${frames[0].width}px`, height: `${frames[0].height}px` });
    }
    for (const [name, real] of Object.entries(names)) {
        if (imgs[real]) imgs[name] = imgs[real];
        else job.warn(`the picture ${name} shows ${real}, which there isn't`);
    }
    const record = {
        tpl: 'zu_gui/ui/imgmap.tpl',
        widget: 'zu_gui/ui/imgmap',
        cfg: './imgmap.cfg',
        css: './imgmap.wcss',
    };
    const widgets = { 'psd/imgmap.widget': record, 'psd/imgmap.cfg': config };
    await job.write('psd/combine_img.widcfg', JSON.stringify(widgets));
    await job.write('psd/combine_img.kcss', JSON.stringify({ 'psd/imgmap.wcss': { anim: keyframes } }));
    const sheet = [...classes].map(([name, texts]) => [murmurhash3_32s(name, 0), texts] as const);
    await job.write('psd/combine_img.dcss', encodeClassSheet(sheet));
}
