/*
 * Runs the debug tools against a real document and engine, with only the HTTP module replaced by
 * arrays in memory. Uploads land in `uploads`, and replays read their files from `files`. The
 * tests share the module state of `zu_gui/debug`: handlers stay registered from one test to the
 * next, and the switches in `cfg` must be put back by the test that changes them.
 */
import { expect, test, vi } from 'vitest';
import { encodeStyle } from 'zu_gui/engine/class_file';
import { add, addText, at, stage } from 'zu_gui/engine/stage.fixture';
import { ZUSYS } from 'zu_sys/index';

/**
 * Texts of the recording files, where the index is the file number. It is hoisted because
 * `vi.mock` moves above the imports and its factory uses this array.
 */
const files = vi.hoisted(() => [] as string[]);
const uploads = vi.hoisted(() => ({ isOpen: false, taken: [] as [name: string, frames: unknown[]][] }));
vi.mock('zu_sys/net/http', () => ({
    HttpRequest: class {
        async request(_head: null, form: FormData) {
            // Makes `send` return false, so that the frames go back to the waiting ones.
            if (!uploads.isOpen) throw new Error('no server');
            const file = form.get('content') as File;
            uploads.taken.push([file.name, JSON.parse(await file.text())]);
            return 'ok';
        }
    },
    get: async (url: string) => {
        // `/gui_cmd/cmd_0.gui_cmd.json` gives `files[0]`. A number without a file throws, which is
        // how a replay finds its end.
        const text = files[Number(/cmd_(\d+)/.exec(url)?.[1])];
        if (!text) throw new Error('404');
        return text;
    },
}));

// Must come before the import below: the debug module reads this setting once, while it loads, to
// decide whether to wrap the commands and check styles. A static import would run too early.
ZUSYS.Env.set('debug', true);
const debug = await import('zu_gui/debug');

test('stops all animations and resumes them', async () => {
    const { AnimationControl } = await import('zu_gui/engine/animation');
    const play = vi.spyOn(AnimationControl, 'analy');
    const document = stage();
    debug.stopAnimationLoop();
    document.render();
    expect(play).not.toHaveBeenCalled();
    debug.recoveryAnimationLoop();
    document.render();
    expect(play).toHaveBeenCalledOnce();
    expect(debug.frameStatistics(document)).toMatchObject({ animationLoopTime: expect.any(Number), drawCallTimes: 0 });
});

test('counts the draw calls of a frame; an unchanged one has none unless it is drawn again', () => {
    const document = stage();
    add(document, { ...at(0, 0, 10, 10), backgroundColor: '#ff0000' });
    // The first call requests the measurement, the render is the measured frame, and the second
    // call reads the result.
    const measure = () => {
        debug.frameStatistics(document);
        document.render();
        return debug.frameStatistics(document)!.drawCallTimes;
    };
    const draws = [measure(), measure()];
    document.dirtyDebug = true;
    expect([...draws, measure()]).toEqual([1, 0, 1]);
});

test('names the style that received an invalid number', () => {
    const document = stage();
    const box = add(document, at(0, 0, 10, 10));
    document.applyStyle(box.style, 'opacity', '0.5');
    const write = () => document.applyStyle(box.style, 'opacity', Number.NaN);
    // The message says null because JSON has no NaN.
    expect(write).toThrow('style is invalid, key:opacity,value:null');
});

test('records the commands of each frame, and plays them again', async () => {
    const document = stage({}, 400, 400);
    Object.assign(globalThis, { vdocument: document });
    const frames: unknown[] = [];
    // Clones the frame, since a record holds the very arguments of the command, which could change
    // later.
    debug.recordHandlers.push((frame) => frames.push(structuredClone(frame)));
    debug.cfg.record = true;
    const { gui } = await import('zu_gui/engine/gui_lib');
    const box = add(document, at(100, 50, 200, 80));
    addText(document, '希望小学', {}, box);
    // The replay must keep a colour value that equals a node's id, and restore the bytes of a style.
    const colour = [document.uniqueID, box.uniqueID, 0, 0, 1] as const;
    // The box's id stands where other commands have a node id. By the time this is replayed, that
    // id maps to the new box, so a wrong mapping would change the colour.
    gui.set_clear_color(...colour);
    const style = encodeStyle({ fontSize: '20px' });
    document.sheet.setDefaultStyle(style);
    document.render();
    document.applyStyle(box.style, 'left', '150px');
    document.render();
    // Nothing was recorded since the previous render, so this one passes on no frame and the count
    // stays at 2.
    document.render();
    debug.cfg.record = false;
    expect(frames).toHaveLength(2);

    box.remove();
    document.layout();
    expect(document.eventMgr.lookupEleByPointer(160, 60)).toBe(document.body);
    files.push(JSON.stringify(frames));
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    const [setColour, setStyle] = [vi.spyOn(gui, 'set_clear_color'), vi.spyOn(gui, 'set_default_style_by_bin')];
    debug.playRecords();
    // File 0 is played, then file 1 is missing, and the log shows the number plus one.
    // `playRecords` returns no promise, so this message is the sign that the replay is over.
    await vi.waitFor(() => expect(log).toHaveBeenCalledWith('playRecord fail=========', 2));
    expect([setColour.mock.calls, setStyle.mock.calls]).toEqual([[colour], [[document.uniqueID, style]]]);
    document.layout();
    const played = gui.last_child(document.uniqueID, document.body.uniqueID);
    const { left, top, width, height } = gui.offset_document(document.uniqueID, played) as unknown as DOMRect;
    // The left side is 150, not 100: the second frame's style reached the newly created node
    // through the id map.
    expect([left, top, width, height]).toEqual([150, 50, 200, 80]);
    expect(gui.first_child(document.uniqueID, played)).toBeGreaterThan(0);
});

test('sends frames again that the server has not accepted, and numbers the files without gaps', async () => {
    vi.stubGlobal('location', { protocol: 'http:', hostname: 'here', port: 80 });
    vi.useFakeTimers();
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    debug.loopRecord();
    // Stops real commands from being recorded, while the handler that `loopRecord` added stays and
    // is called directly below.
    debug.cfg.record = false;
    const record = (frame: number) => {
        for (const handler of debug.recordHandlers) handler([{ type: frame, param: [] }]);
        debug.recordCmd();
        return vi.advanceTimersByTimeAsync(0);
    };
    // This upload fails, so frame 1 waits and number 0 stays free. The next file therefore holds
    // frames 1 and 2 as `cmd_0`.
    await record(1);
    expect(warn).toHaveBeenCalled();
    uploads.isOpen = true;
    await record(2);
    await record(3);
    const frames = uploads.taken.map(([name, all]) => [name, (all as { type: number }[][]).map(([one]) => one.type)]);
    expect(frames).toEqual([
        ['gui_cmd/cmd_0.gui_cmd.json', [1, 2]],
        ['gui_cmd/cmd_1.gui_cmd.json', [3]],
    ]);
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

test('allows elements to be added and removed while the engine is switched off', () => {
    const document = stage();
    const box = add(document, at(0, 0, 10, 10));
    debug.cfg.useLib = false;
    expect(() => {
        add(document, at(0, 0, 10, 10), box);
        box.remove();
        document.render();
    }).not.toThrow();
    debug.cfg.useLib = true;
});
