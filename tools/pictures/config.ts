import { frameAnimations } from 'content/pictures/all';
import type { FrameAnimation } from 'content/pictures/picture';
import { Animation } from 'zu_gui/engine/animation_tools';
import { encodeClassSheet, type StyleTexts } from 'zu_gui/engine/class_file';
import type { ImgMapConfig } from 'zu_gui/ui/imgmap';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import type { Job } from '../build/maker';
import { frameName } from './collect';
import { clipOf, drawingOf } from './table';

const record = { tpl: 'zu_gui/ui/imgmap.tpl', widget: 'zu_gui/ui/imgmap', cfg: './imgmap.cfg', css: './imgmap.wcss' };

function playedBy(name: string, { frames }: FrameAnimation, { imgs, groups }: ImgMapConfig): Animation {
    const played = new Animation(name);
    frames.forEach((_frame, i) => {
        const img = imgs[frameName(name, i)];
        const sheet = groups[img.groupI!];
        const clip = clipOf(img, sheet).map((share) => `${share * 100}%`);
        played.add(i / frames.length, 'backgroundImage', sheet.path);
        played.add(i / frames.length, 'imageClip', clip.join(' '));
    });
    return played;
}

/** Writes the configuration with which the game finds and draws the pictures of the atlas. */
export async function writeConfig(job: Job, config: ImgMapConfig, names: Record<string, string>) {
    const classes = new Map<string, StyleTexts>();
    for (const img of Object.values(config.imgs)) {
        classes.set(img.clazz, Object.fromEntries(drawingOf(img, config)));
    }
    const keyframes: Record<string, Animation> = {};
    for (const [name, film] of Object.values(frameAnimations).flatMap((group) => Object.entries(group))) {
        keyframes[name] = playedBy(name, film, config);
        config.keyFramesMap[name] = { animation: `${name} ${film.duration}ms step 0ms infinite normal none` };
        const [{ width, height }] = film.frames;
        classes.set(name, { width: `${width}px`, height: `${height}px` });
    }
    for (const [name, real] of Object.entries(names)) {
        if (config.imgs[real]) config.imgs[name] = config.imgs[real];
        else job.warn(`${name} is another name for the picture ${real}, which doesn't exist`);
    }
    const widgets = { 'psd/imgmap.widget': record, 'psd/imgmap.cfg': config };
    await job.write('psd/combine_img.widcfg', JSON.stringify(widgets));
    await job.write('psd/combine_img.kcss', JSON.stringify({ 'psd/imgmap.wcss': { anim: keyframes } }));
    const sheet = [...classes].map(([name, texts]) => [murmurhash3_32s(name, 0), texts] as const);
    await job.write('psd/combine_img.dcss', encodeClassSheet(sheet));
}
