import { readFileSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import { waitForImages } from 'zu_gui/res/res_mgr';
import { getRealNode } from 'zu_gui/widget/real_node';
import { define, Stage } from 'zu_gui/widget/stage.fixture';
import { ImgMap, type ImgMapConfig } from './imgmap';
import { ImgMap as OldImgMap } from './imgmap_old';
import { ImgMap1 } from './imgmap_ui';
import * as thumbs from './thumbs';

const place = { groupI: 0, top: 20, left: 10, w: 30, h: 40 };
const config: ImgMapConfig = {
    imgs: {
        coin: { ...place, clazz: 'c1' },
        panel: { ...place, clazz: 'c2', borderSlice: true },
        alone: { ...place, groupI: undefined, clazz: 'c3' },
        late: { ...place, groupI: 1, clazz: 'c4' },
        early: { ...place, groupI: 0, clazz: 'c5' },
    },
    groups: [
        { path: 'psd/a.png', w: 1024, h: 1024 },
        { path: 'psd/b.png', w: 100, h: 100 },
    ],
    groupsMap: { 'psd/a.png': 0, 'psd/b.png': 1 },
    thumbs: { 1: { groupI: 0, top: 0, left: 0, w: 50, h: 50 } },
    thumbGroups: [{ path: 'psd/small.png', w: 100, h: 100 }],
    keyFramesMap: { run: { animation: 'run 640ms step 0ms infinite normal none' } },
};

let stage: Stage;
const read = (name: string) => readFileSync(`src/zu_gui/ui/${name}.tpl`, 'utf8');

beforeAll(async () => {
    stage = await Stage.open();
    define('psd-imgmap', read('imgmap'), { proto: ImgMap, config });
    define('plain-imgmap', read('imgmap_old'), { proto: OldImgMap, config });
    define('app-pictures', read('imgmap_ui'), {
        proto: ImgMap1,
        config: { coin: true, panel: { showW: 1024, showH: 52 } },
    });
});

const draw = (name: string, props: unknown) => stage.draw(getRealNode(stage.show(name, props).tree));

test('shows an image from its sheet', () => {
    expect(draw('psd-imgmap', 'coin')).toContain('["backgroundImage","psd/a.png"]');
    expect(draw('psd-imgmap', 'coin')).toContain('["imageClip","1.953125% 3.90625% 5.859375% 0.9765625%"]');
    expect(draw('psd-imgmap', 'panel')).toContain('["borderImageSource","psd/a.png"]');
    expect(draw('psd-imgmap', 'alone')).not.toContain('psd/');
    expect(draw('psd-imgmap', 'nothing')).toMatch(/^div {2}\{\}/);
});

test.each(['psd-imgmap', 'plain-imgmap', 'app-pictures'])('%s shows nothing once its name is empty', (name) => {
    define('test-card', `<div><${name}>{{it.icon}}</${name}><span>{{it.text}}</span></div>`);
    const card = stage.show('test-card', { icon: 'coin', text: '100' });
    const seen = () => stage.draw(getRealNode(card.tree));
    expect(seen()).toContain('psd/a.png');
    card.setProps({ icon: '', text: '200' });
    card.paint();
    expect(seen()).toContain('["backgroundImage",""]');
    expect(seen()).toContain('200');
});

test('an animation plays, also by its name without folders', () => {
    expect(draw('psd-imgmap', 'ui/anim/run')).toContain('["animation","run 640ms step 0ms infinite normal none"]');
    expect(draw('psd-imgmap', { name: 'run', animation: 'run 1s step 0ms 1 normal none' })).toContain('"run 1s step');
});

test('a set shows images at its own sizes', () => {
    expect(draw('app-pictures', 'panel')).toContain('["height","52px"],["width","1024px"]');
    expect(draw('app-pictures', 'coin')).not.toContain('width');
});

test('shows a thumbnail until the sheet is loaded, unless the widget shows another image by then', async () => {
    ImgMap.vdocument = stage.document;
    let isOnline = false;
    const load = vi.spyOn(stage.document, 'createGUITexture').mockImplementation(async () => {
        if (!isOnline) throw new Error('offline');
    });
    const [waiting, changed] = [stage.show('psd-imgmap', 'late'), stage.show('psd-imgmap', 'late')];
    const seen = () => [waiting, changed].map(({ tree }) => /psd\/\w+.png/.exec(stage.draw(getRealNode(tree)))?.[0]);
    expect(seen()).toEqual(['psd/small.png', 'psd/small.png']);
    changed.setProps('early');
    changed.paint();
    await waitForImages();
    expect(load).toHaveBeenCalledTimes(1);
    isOnline = true;
    await vi.waitFor(() => expect(seen()).toEqual(['psd/b.png', 'psd/a.png']), 5000);
    ImgMap.vdocument = undefined;
});

test('shows the thumbnails of older atlases', async () => {
    const groups = [{ path: 'psd/old.png', w: 1000, h: 1000 }];
    const small = { ...config, groups, thumbnailZoom: 0.1, thumbnailMaxLimit: 64 };
    OldImgMap.vdocument = stage.document;
    vi.spyOn(thumbs, 'loadThumb').mockResolvedValue(1);
    define('old-imgmap', read('imgmap_old'), { proto: OldImgMap, config: small });
    await Promise.resolve();
    let come = () => {};
    vi.spyOn(stage.document, 'createGUITexture').mockImplementation(() => new Promise((done) => (come = done)));
    const widget = stage.show('old-imgmap', 'coin');
    const seen = () => /psd\/[\w.]+/.exec(stage.draw(getRealNode(widget.tree)))?.[0];
    expect(seen()).toBe('psd/old.thumb.png');
    come();
    await Promise.resolve();
    expect(seen()).toBe('psd/old.png');
});
