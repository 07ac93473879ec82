import { register } from 'app_a/util/notice';
import { beforeEach, expect, test, vi } from 'vitest';
import type { IModelAnimOpt } from 'zu_babylon/model_obj';
import { EffectSceneModelManage as effects } from './effect_scene_manage';

/** A model that arrives, or fails to, when the test says so, and moves for as long as it says. */
class StubModel {
    isDisposed = false;
    animation?: IModelAnimOpt;
    arrive!: () => void;
    fail!: () => void;
    loadPromise = new Promise<void>((done, failed) => Object.assign(this, { arrive: done, fail: failed }));
    rootImpl = { position: { clone() {} }, getScene: () => ({ beginDirectAnimation() {} }) };
    particleSysList = [];

    constructor(readonly name: string) {}

    setRotate() {}

    setAnim(request: IModelAnimOpt) {
        this.animation = request;
    }

    finish() {
        const { animation } = this;
        this.animation = undefined;
        animation?.endCall?.();
    }

    dispose() {
        this.isDisposed = true;
        this.finish();
    }
}

const made: StubModel[] = [];
vi.mock('zu_gui/main', () => ({ popNew() {} }));
vi.mock('./effect_scene', () => ({
    getEffectPoint: () => ({ x: 0, y: 0 }),
    EffectScene: {
        pause() {},
        active: () => ({
            insertMesh(name: string) {
                const model = new StubModel(name);
                made.push(model);
                return model;
            },
        }),
    },
}));

const uncover = vi.fn();
register('endEffect', uncover);

const settle = () => vi.advanceTimersByTimeAsync(0);
const shown = () => [...effects.modelMap.keys()];
const arrive = async () => {
    made.at(-1)!.arrive();
    await settle();
};

beforeEach(() => {
    vi.useFakeTimers();
    effects.clearModel();
    effects.clearClock();
    made.length = 0;
    uncover.mockClear();
});

test.each([
    ['the first file', 'startReward', 0],
    ['the second file', 'startReward', 1],
    ['the file of the coins', 'goldBlast', 1],
] as const)('the screens can be used again when %s is missing', async (_name, effect, arriving) => {
    effects.clockbeat();
    effects[effect]();
    for (let i = 0; i < arriving; i++) {
        await arrive();
        made.at(-1)!.finish();
        await vi.advanceTimersByTimeAsync(100);
    }
    expect(uncover).not.toHaveBeenCalled();
    made.at(-1)!.fail();
    await settle();
    expect(uncover).toHaveBeenCalledOnce();
    expect(shown()).toEqual(['eff_tgywkt']);
});

test('a second badge shows as long as the first', async () => {
    effects.EndOfReward();
    await arrive();
    made[0].finish();
    await vi.advanceTimersByTimeAsync(2000);
    effects.EndOfReward();
    await arrive();
    made[1].finish();
    await vi.advanceTimersByTimeAsync(2900);
    expect([shown(), uncover.mock.calls.length]).toEqual([['eff_wancheng'], 0]);
    await vi.advanceTimersByTimeAsync(100);
    expect([shown(), uncover.mock.calls.length]).toEqual([[], 1]);
});

test('whoever waits for the clock to go is told, however many they are', async () => {
    const calls: string[] = [];
    effects.clockbeat();
    await arrive();
    effects.clearClock(() => calls.push('morning'));
    effects.clearClock(() => calls.push('screen'));
    await settle();
    expect(calls).toEqual([]);
    made[0].finish();
    expect(calls).toEqual(['morning', 'screen']);
    expect(effects.skipNightState).toBe(false);
});
