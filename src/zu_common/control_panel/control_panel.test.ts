/*
 * Drives the developer panel and the widgets of its entries on a test stage, by tapping labels and
 * comparing the texts on show. The clock is a variable that moves when a test calls `pass`, which
 * makes the refresh limit exact to the millisecond. `ControlPanel.root` is an object whose `open`
 * shows the window on the same stage and keeps it in `frame`. The drag test uses that `frame` too,
 * so the first test has to run before it.
 */
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { beforeAll, expect, test, vi } from 'vitest';
import type { RootWidget } from 'zu_common/ui/utils';
import type { Root } from 'zu_gui/root/root';
import { getRealNode } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import { ZUSYS } from 'zu_sys/index';
import type { PanelBase } from './component/panel_base';
import { ControlPanel, type Feed } from './main';

const at = (name: string) => `zu_common-control_panel-component-${name}`;
const FRAME = at('panel_base');
const CALL = 'function_call_with_parameter-function_call_with_parameter';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let frame: PanelBase;
/**
 * Far above `REFRESH_TIME`, because `lastRefresh` starts at 0 and a small time would hold back the
 * first refresh.
 */
let time = 10_000_000;

const pass = (ms: number) => {
    time += ms;
};
// The closure reads `time` on each call, so later changes by `pass` take effect.
vi.mock('zu_utils/lang/time', () => ({ now: () => time }));

beforeAll(async () => {
    // `Init` writes `pixelRatio` into this object, so it must be set first.
    ZUSYS.Env.set('adaptiveResult', { isRotate: false });
    const others = ['json_update_initiative-json_update_initiative', CALL, 'code-code', 'code-code1'].map(at);
    stage = await openScreenStage(FRAME, ...others);
    ControlPanel.root = {
        open: (name: string, props: unknown) => {
            frame = stage.show(name, props) as PanelBase;
            return frame;
        },
    } as unknown as Root;
});

test('shows entries from before and after it was opened, and refreshes them at most twice a second', () => {
    let feed: Feed = () => {};
    const pressed = vi.fn();
    // Registered before `Init`, so the entry has to wait in `baseJson` until the window opens.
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
    // Only 100 ms after the last refresh: 31 replaces the data, but the window still shows 30.
    pass(100);
    feed({ FPS: 31, Render: 2 });
    expect(stage.texts(frame)).toEqual(expect.arrayContaining([' 场景 渲染帧率: 30', ' 渲染耗时: 1.235']));
    // Now 100 + 401 = 501 ms have passed since the last refresh, just over the limit of 500.
    pass(401);
    feed({ FPS: 32 });
    expect(stage.texts(frame)).toContain(' 场景 渲染帧率: 32');

    stage.tap(frame, '关闭');
    expect(ControlPanel.isActive).toBe(false);
    // Enough time has passed for a refresh, so it is the closed state alone that keeps 33 off the
    // window.
    pass(501);
    feed({ FPS: 33 });
    expect(stage.texts(frame)).toContain(' 场景 渲染帧率: 32');
    expect(globalThis).toHaveProperty('control_panel_data', ControlPanel.baseJson);
    // A second `Init` shows the window again and refreshes it regardless of the time limit.
    ControlPanel.Init(stage.stage.document);
    expect(stage.texts(frame)).toContain(' 场景 渲染帧率: 33');
});

test('reappears on the other side of the screen, and never stays where it cannot be grabbed', () => {
    // `x` is a distance from the current offset, since each drag starts at 0.
    const dragTo = (x: number) => {
        frame.click({ x: 0, y: 0 } as never);
        frame.move({ x, y: 0 } as never);
    };
    const { document } = stage.stage;
    document.layout();
    const own = getRealNode(frame.tree)!.offsetWidth;
    // One pixel past the left edge is enough to wrap, which leaves 10 pixels visible on the right.
    dragTo(-own - 1);
    expect(frame.styleX).toBe(document.width - 10);
    // 10 visible pixels are fewer than the required 20, so releasing puts the panel back at offset
    // 0.
    frame.up();
    expect(frame.styleX).toBe(0);
    // Leaves 30 pixels visible on the left, which is enough to stay there.
    dragTo(30 - own);
    frame.up();
    expect(frame.styleX).toBe(30 - own);
});

test('reads data again on request', () => {
    let count = 0;
    const props = { baseType: 'Info', title: 'more', data: 'old', func: () => ({ a: ++count }) };
    const display = stage.show(at('json_update_initiative-json_update_initiative'), props);
    expect(stage.texts(display)).toContain('old');
    stage.tap(display, 'Update');
    expect(stage.texts(display)).toEqual(expect.arrayContaining(['a', '1']));
    stage.tap(display, 'ON/OFF');
    expect(stage.texts(display)).not.toContain('a');
});

/** Types into a field of an entry. */
const type = (entry: Widget, id: string, text: string) => {
    const input = (entry as RootWidget).getNodeById(id) as unknown as { value: string };
    input.value = text;
    return input;
};

test('converts entered values to the parameter types of a function', () => {
    const func = vi.fn();
    const entry = stage.show(at(CALL), { title: 'call', func, parmTypes: ['string', 'number', 'boolean', 'boolean'] });
    // The id of each field is the index of its parameter.
    for (const [id, text] of ['7', '7', 'true', 'no'].entries()) type(entry, String(id), text);
    stage.tap(entry, 'Run');
    // The function gets a single array of values, not four arguments. The text 'no' becomes false.
    expect(func.mock.calls).toEqual([[['7', 7, true, false]]]);
    stage.tap(entry, 'ON/OFF');
    expect(stage.texts(entry)).not.toContain('Run');
});

test('runs entered code in debug mode only, and keeps code that fails in its field', () => {
    const [line, shell] = ['code-code', 'code-code1'].map((name) => stage.show(at(name), { title: 'Code ' }));
    const run = (entry: Widget, text: string) => {
        const input = type(entry, 'code', text);
        stage.tap(entry, 'Run');
        return input.value;
    };
    ZUSYS.Env.set('debug', false);
    expect(run(shell, '1 + 1')).toBe('1 + 1');
    ZUSYS.Env.set('debug', true);
    // Leaves a global behind that the shell reads next: 6 * 7 = 42.
    run(line, 'globalThis.typed = 6');
    expect(run(shell, 'typed * 7')).toBe('');
    expect(run(shell, 'typed *')).toBe('typed *');
    expect(stage.texts(shell).filter((text) => text.startsWith('» '))).toEqual(['» typed * 7', '» 42']);
    stage.tap(shell, 'clear');
    expect(stage.texts(shell)).not.toContain('» 42');
    ZUSYS.Env.set('debug', undefined);
});
