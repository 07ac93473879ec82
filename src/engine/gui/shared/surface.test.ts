import { ResMgr } from 'engine/cache/res_mgr';
import { beforeAll, beforeEach, expect, it } from 'vitest';
import { Engine, Screen } from '../engine';
import { loadFlex } from './flex';
import { screenBox } from './geometry';
import { hitTest } from './hit_test';
import { attach, type GuiNode, type Kind } from './node';
import { PICTURES } from './picture_store';
import { type Values, write } from './props';
import type { Surface } from './surface';
import { Vertices } from './vertices';

let surface: Surface;
let engine: Engine;

beforeAll(loadFlex);
beforeEach(() => {
    const cache = new ResMgr(1e6);
    cache.register(PICTURES, 0, 1e6, 60);
    const canvas = () => {
        throw new Error('there is no page');
    };
    engine = new Engine(null, {
        canvas,
        cache,
        keyOf: () => 1,
        retry: (attempt) => attempt(),
        report: () => {},
        onFonts: () => {},
        restore: () => {},
    });
    const screen = new Screen(engine, 1000, 1000);
    screen.setPort(0, 0, 1000, 1000);
    surface = screen.surface;
});

type Look = Record<string, Values>;
const at = (x: number, y: number, width: number, height: number): Look => ({
    position: [1],
    left: [0, x],
    top: [0, y],
    width: [0, width],
    height: [0, height],
});

function add(look: Look, parent: GuiNode = surface.root, kind: Kind = 'box'): GuiNode {
    const node = surface.create(kind);
    for (const [name, values] of Object.entries(look)) write(node, name, values);
    attach(node, parent, null);
    return node;
}

const found = (x: number, y: number) => hitTest(surface, x, y);

it('hits the topmost node, also with transforms, but no hidden or clipped one', () => {
    const below = add(at(0, 0, 500, 500));
    const view = add({ ...at(100, 100, 100, 100), overflow: [1] });
    const wide = add(at(50, 50, 200, 20), view);
    const turned = add({ ...at(300, 300, 100, 20), rotate: [90] });
    const large = add({ ...at(600, 600, 10, 10), scale: [4, 4], translateX: [0, 1] });
    surface.layout();
    expect(found(160, 160)).toBe(wide);
    expect(found(210, 160)).toBe(below);
    // rotated about its centre, the node is upright
    expect(found(350, 265)).toBe(turned);
    expect(found(305, 310)).toBe(below);
    expect(found(628, 620)).toBe(large);
    write(turned, 'visibility', [0]);
    expect(found(350, 265)).toBe(below);
    write(below, 'display', [1]);
    expect(found(350, 265)).toBe(surface.root);
});

it('lets taps pass through a disabled node, but not through its children', () => {
    const layer = add({ ...at(0, 0, 500, 500), enable: [1] });
    const button = add(at(10, 10, 50, 50), layer);
    surface.layout();
    expect([found(20, 20), found(100, 100)]).toEqual([button, surface.root]);
});

it('paints and hits by z-index among siblings', () => {
    const first = add({ ...at(0, 0, 100, 100), zIndex: [1] });
    const second = add(at(0, 0, 100, 100));
    surface.layout();
    expect(found(5, 5)).toBe(first);
    write(second, 'zIndex', [2]);
    expect(found(5, 5)).toBe(second);
});

it('lays out percent, auto, limits and growth', () => {
    const row = add({ ...at(0, 0, 600, 100), alignItems: [4] });
    const half = add({ width: [1, 0.5], maxWidth: [0, 200] }, row);
    const rest = add({ flexGrow: [1], marginLeft: [0, 20], minWidth: [0, 10] }, row);
    const middle = add(
        { width: [0, 100], marginLeft: [2, 0], marginRight: [2, 0], height: [0, 10] },
        add(at(0, 200, 500, 10)),
    );
    surface.layout();
    expect([half.width, half.height, rest.x, rest.width, middle.x]).toEqual([200, 100, 220, 380, 200]);
});

it('produces the same vertices after a change as after a full rebuild', () => {
    const list = add({ ...at(0, 0, 300, 300), overflow: [1], flexDirection: [1] });
    const rows = Array.from({ length: 20 }, (_, i) => {
        const width = i % 2 ? [0, 300] : [1, 1];
        const row = add({ width, height: [0, 50], backgroundColor: [0, 0, i / 20, 1] }, list);
        const text = add({ fontSize: [20] }, row, 'text');
        surface.setText(text, `名${i}`);
        return { row, text };
    });
    const badge = add({ width: [0, 60], height: [0, 30], marginLeft: [0, 5], justifyContent: [2] }, rows[6].row);
    const count = add({ fontSize: [20] }, badge, 'text');
    const clock = add(
        { position: [1], left: [0, 20], top: [0, 20], fontSize: [20], paddingLeft: [0, 5] },
        list,
        'text',
    );
    const counter = add({ width: [0, 90], height: [0, 30], fontSize: [20] }, list, 'text');
    const article = add({ width: [0, 90], fontSize: [20] }, list, 'text');
    const picture = () => {
        surface.update();
        const { floats, filled, index, indices } = surface.vertices;
        return [floats.slice(0, filled), index.slice(0, indices)];
    };
    const changes = [
        () => surface.setText(clock, '09:42'),
        () => surface.setText(clock, '上课了，快跑'),
        () => surface.setText(clock, ''),
        () => surface.setText(counter, '12345678901234'),
        () => surface.setText(article, '一二三四，五六七八'),
        () => surface.setText(article, '一二三，四五，六七'),
        () => write(clock, 'backgroundColor', [1, 0, 0, 1]),
        () => surface.setText(clock, '课'),
        () => write(clock, 'width', [0, 80]),
        () => write(clock, 'paddingLeft', [0, 25]),
        () => write(rows[0].row, 'marginTop', [0, -120]),
        () => surface.setText(rows[5].text, '更长的名字'),
        () => surface.setText(count, '12'),
        () => surface.setText(rows[6].text, '名字和更多'),
        () => {
            surface.setText(count, '9');
            surface.setText(rows[6].text, '名');
        },
        () => {
            surface.setText(rows[6].text, '名字');
            surface.setText(count, '123');
            write(rows[5].row, 'marginTop', [0, 7]);
        },
        () => surface.setText(count, ''),
        () => write(rows[6].row, 'paddingLeft', [0, 9]),
        () => write(rows[1].row, 'marginBottom', [0, 30]),
        () => write(rows[4].row, 'height', [2, 0]),
        () => surface.setText(rows[4].text, '名字\n'),
        () => write(rows[4].text, 'fontSize', [30]),
        () => write(rows[3].row, 'display', [1]),
        () => write(rows[7].row, 'opacity', [0.5]),
        () => write(rows[3].row, 'display', [0]),
        () => write(list, 'translateY', [-40, 0]),
        () => surface.destroy(rows[2].row),
        () => write(rows[0].row, 'marginTop', [0, 0]),
        () => attach(rows[19].row, list, rows[4].row),
    ];
    picture();
    for (const change of changes) {
        change();
        const kept = picture();
        for (const node of surface.nodes) {
            if (node?.text) node.flex.markDirty();
            node?.invalidate(7);
        }
        expect(picture()).toEqual(kept);
    }
});

it('needs no redraw when the same values are written again', () => {
    const node = add(at(0, 0, 100, 100));
    const writeStyles = () => {
        write(node, 'rotate', [0]);
        write(node, 'rotate', [20]);
        write(node, 'opacity', [0.5]);
        write(node, 'width', [0, 80]);
    };
    writeStyles();
    expect(surface.update()).toBe(true);
    writeStyles();
    expect(surface.update()).toBe(false);
});

it('stretches the glyphs of a text while its scale changes, and draws new ones afterwards', () => {
    const text = add({ fontSize: [20] }, surface.root, 'text');
    surface.setText(text, '名字');
    surface.update();
    const scales = [0.5, 0.6, 0.7, 0.7, 0.7].map((scale) => {
        if (text.scaleX !== scale) write(text, 'scale', [scale, scale]);
        surface.update();
        return text.cellScale;
    });
    expect(scales).toEqual([1, 1, 1, 0.7, 0.7]);
    expect(surface.update()).toBe(false);
});

it('returns the box of a node on the screen, with margins and scale', () => {
    const outer = add({ ...at(100, 100, 200, 200), scale: [2, 2], transformOrigin: [0, 0, 0, 0] });
    const inner = add({ width: [0, 50], height: [0, 20], marginLeft: [0, 10] }, outer);
    surface.layout();
    expect(screenBox(inner)).toEqual({ left: 120, top: 100, width: 100, height: 40 });
});

it('keeps all vertices when the buffers have to grow', () => {
    for (let i = 0; i < 1400; i++) {
        add({ ...at((i % 40) * 20, Math.floor(i / 40) * 20, 10, 10), backgroundColor: [1, 0, 0, 1] });
        if (i % 100 === 99) surface.update();
    }
    const { index, indices } = surface.vertices;
    const fresh = new Vertices();
    fresh.write(surface.display.all);
    expect(index.slice(0, indices)).toEqual(fresh.index.slice(0, fresh.indices));
});

it('gives nodes in a hidden box no size until the box is shown', () => {
    const hidden = add({ ...at(0, 0, 100, 100), display: [1] });
    const inner = add(at(0, 0, 100, 100), hidden);
    surface.layout();
    const kid = add(at(10, 10, 50, 20), inner);
    surface.layout();
    expect([kid.x, kid.y, kid.width, kid.height]).toEqual([0, 0, 0, 0]);
    write(hidden, 'display', [0]);
    surface.layout();
    expect([kid.x, kid.y, kid.width, kid.height]).toEqual([10, 10, 50, 20]);
});

it.each([
    ['no shadow', {}],
    ['a shadow', { boxShadow: [0, 0, 4, 1, 0, 0, 0, 1] }],
])('gives an image with %s the size of its picture, which loads later', (_name, look: Look) => {
    let load = () => {};
    engine.request = (_source, done) => {
        load = () => done({ alpha: true, format: -1, width: 50, height: 40, data: {}, bytes: 8000 });
    };
    const image = add({ position: [1], backgroundImage: ['a.png'], ...look }, surface.root, 'image');
    surface.update();
    expect([image.width, image.height]).toEqual([0, 0]);
    load();
    surface.update();
    expect([image.width, image.height]).toEqual([50, 40]);
});
