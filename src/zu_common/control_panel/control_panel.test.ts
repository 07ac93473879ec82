import { openScreenStage } from 'tools/widgets/screens.fixture';
import { beforeAll, expect, test, vi } from 'vitest';
import type { Root } from 'zu_gui/root/root';
import { getRealNode } from 'zu_gui/widget/painter';
import { ZUSYS } from 'zu_sys/index';
import type { PanelBase } from './component/panel_base';
import { ControlPanel, type Feed } from './main';

const at = (name: string) => `zu_common-control_panel-component-${name}`;
const FRAME = at('panel_base');

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let frame: PanelBase;
let time = 10_000_000;

const pass = (ms: number) => {
    time += ms;
};
vi.mock('zu_utils/lang/time', () => ({ now: () => time }));

beforeAll(async () => {
    ZUSYS.Env.set('adaptiveResult', { isRotate: false });
    stage = await openScreenStage(FRAME, at('json_update_initiative-json_update_initiative'));
    ControlPanel.root = {
        open: (name: string, props: unknown) => {
            frame = stage.show(name, props) as PanelBase;
            return frame;
        },
    } as unknown as Root;
});

test('shows what was entered before and after it opened, at most twice a second', () => {
    let feed: Feed = () => {};
    const pressed = vi.fn();
    feed = ControlPanel.registInterfacePassive('Rendering', 'Scene', { FPS: 0 });
    ControlPanel.registFunctions('Rendering', 'Act', ['Shadow', 'more'], [() => {}, pressed]);
    ControlPanel.Init(stage.stage.document);
    expect(stage.texts(frame)).toEqual(
        expect.arrayContaining(['关闭', 'GUI动画', ' isRotate: false', ' pixelRatio: 1']),
    );

    stage.tap(frame, '3D');
    expect(stage.texts(frame)).toEqual(expect.arrayContaining(['阴影渲染', 'more', ' 场景 渲染帧率: 0']));
    stage.tap(frame, 'more');
    expect(pressed).toHaveBeenCalledOnce();

    pass(501);
    feed({ FPS: 30, Render: 1.23456 });
    pass(100);
    feed({ FPS: 31, Render: 2 });
    expect(stage.texts(frame)).toEqual(expect.arrayContaining([' 场景 渲染帧率: 30', ' 渲染耗时: 1.235']));
    pass(401);
    feed({ FPS: 32 });
    expect(stage.texts(frame)).toContain(' 场景 渲染帧率: 32');

    stage.tap(frame, '关闭');
    expect(ControlPanel.isActive).toBe(false);
    pass(501);
    feed({ FPS: 33 });
    expect(stage.texts(frame)).toContain(' 场景 渲染帧率: 32');
    expect(globalThis).toHaveProperty('control_panel_data', ControlPanel.baseJson);
    ControlPanel.Init(stage.stage.document);
    expect(stage.texts(frame)).toContain(' 场景 渲染帧率: 33');
});

test('comes back from beyond an edge, and never rests where nobody can take hold of it', () => {
    const dragTo = (x: number) => {
        frame.click({ x: 0, y: 0 } as never);
        frame.move({ x, y: 0 } as never);
    };
    const { document } = stage.stage;
    document.layout();
    const own = getRealNode(frame.tree)!.offsetWidth;
    dragTo(-own - 1);
    expect(frame.styleX).toBe(document.width - 10);
    frame.up();
    expect(frame.styleX).toBe(0);
    dragTo(30 - own);
    frame.up();
    expect(frame.styleX).toBe(30 - own);
});

test('reads data again when asked to', () => {
    let count = 0;
    const props = { baseType: 'Info', title: 'more', data: 'old', func: () => ({ a: ++count }) };
    const display = stage.show(at('json_update_initiative-json_update_initiative'), props);
    expect(stage.texts(display)).toContain('old');
    stage.tap(display, 'Update');
    expect(stage.texts(display)).toEqual(expect.arrayContaining(['a', '1']));
    stage.tap(display, 'ON/OFF');
    expect(stage.texts(display)).not.toContain('a');
});
