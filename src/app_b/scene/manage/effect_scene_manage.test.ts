import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { Scene } from '@babylonjs/core/scene';
import { register } from 'app_a/util/notice';
import { beforeEach, expect, test, vi } from 'vitest';
import { type IModelAnimOpt, type IModelOpt, ModelObj } from 'zu_babylon/model_obj';
import type { Imported } from 'zu_babylon/render3d/loader';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { LoaderTool } from 'zu_babylon/scene_tool';
import { EffectSceneModelManage as effects } from './effect_scene_manage';

const scene = { impl: new Scene(new NullEngine()) } as unknown as SceneStruct;

/** Model whose loading and animation are ended by the test. */
class StubModel extends ModelObj {
    deliver!: () => void;
    fail!: () => void;
    private request?: IModelAnimOpt;

    override setAnim(request: IModelAnimOpt) {
        this.request = request;
    }

    finish() {
        const { request } = this;
        this.request = undefined;
        request?.endCall?.();
    }

    override dispose() {
        super.dispose();
        this.finish();
    }
}

LoaderTool.insertEffectAsync = (request) =>
    new Promise((done, fail) => {
        const deliver = () => {
            const nodes = [new TransformNode('root', scene.impl)];
            request.loaded({ nodes, particleSystems: [], skeletons: [], animationGroups: [] } satisfies Imported);
            done();
        };
        Object.assign(request, { deliver, fail });
    });

const made: StubModel[] = [];
const covers = vi.hoisted(() => [] as string[]);
vi.mock('zu_gui/main', () => ({
    popNew: (_mask: string, { modelName }: { modelName: string }) => covers.push(modelName),
}));
vi.mock('./effect_scene', () => ({
    getEffectPoint: () => ({ x: 0, y: 0 }),
    EffectScene: {
        pause() {},
        active: () => ({
            insertMesh(name: string, options: IModelOpt) {
                const model = new StubModel(name, scene, options);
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
    made.at(-1)!.deliver();
    await settle();
};

beforeEach(() => {
    vi.useFakeTimers();
    effects.clearModel();
    effects.clearClock();
    made.length = covers.length = 0;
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

test.each(['startReward', 'goldBlast', 'EndOfReward'] as const)(
    'nothing covers the screens for a celebration that hangs, and it is not played later: %s',
    async (effect) => {
        effects[effect]();
        await vi.advanceTimersByTimeAsync(3000);
        expect([covers, shown(), uncover.mock.calls.length]).toEqual([[], [], 1]);
        await arrive();
        expect([covers.length, scene.impl.transformNodes.length]).toEqual([0, 0]);
        effects[effect]();
        await arrive();
        expect(covers).toEqual([made[1].name]);
    },
);

test('a skipped night ends even if its clock has never been loaded', () => {
    const done = vi.fn();
    effects.clockbeat();
    effects.clearClock(done);
    expect([done.mock.calls.length, effects.skipNightState]).toEqual([1, false]);
});

test('an effect that is played again is shown for its full time', async () => {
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

test('every callback that waits for the clock to disappear is called', async () => {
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
