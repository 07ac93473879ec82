import { afterEach, describe, expect, it } from 'vitest';
import {
    NodeLib,
    type PnodeInstance,
    type PrefabRow,
    PreferbEntytyCreateCmd,
    PreferbEntytyIndex,
    SceneNodeTree,
} from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { drawGrid, makeScene } from 'zu_common/scene/util/scene.fixture';
import { Entity } from 'zu_utils/util/ecs';
import { CreateSceneModelsTreeCmd, CreateTransfomNodeTreeCmd, PreferbModelLibs } from './component/scene_show_c';
import { SceneUtilShow } from './scene_show_util';

type Spot = [pid: string, name: string, x?: number, attributes?: Record<string, string>];

/** A prefab whose children stand at the given positions on the x axis. */
function prefab(pid: string, children: Spot[], attributes: Record<string, string> = {}): PrefabRow[] {
    const row = (root: number, index: number, [id, name, x = 0, attrs = {}]: Spot, below: number[]): PrefabRow => [
        root,
        index,
        id,
        name,
        '',
        [x, 0, 0],
        [0, 0, 0],
        [1, 1, 1],
        below,
        Object.keys(attrs),
        Object.values(attrs),
    ];
    const places = children.map((_, i) => i + 1);
    return [row(1, 0, [pid, pid, 0, attributes], places), ...children.map((spot, i) => row(0, i + 1, spot, []))];
}

/** Installs a pool that logs its calls, and returns the log. */
function watchPool() {
    const poolCalls: string[] = [];
    const nodes = new Map<string, object>();
    PreferbModelLibs.getRecyclePool = () => ({
        createTransformNode(name, parent, position) {
            poolCalls.push(`node ${name} in ${parent}`);
            nodes.set(name, { position: { x: position?.[0] ?? 0, y: 0, z: 0 } });
        },
        findTransformNode: (name) => nodes.get(name),
        recycleNode: (name) => poolCalls.push(`no node ${name}`),
        createModel: (id, _clone, name, parent) => poolCalls.push(`${id} as ${name} in ${parent}`),
        recycleModel: (name) => poolCalls.push(`no model ${name}`),
        findModel: () => undefined,
        findNpcShadow: () => undefined,
        createModelTemp: () => undefined,
        recycleModelTemp: () => undefined,
    });
    return poolCalls;
}

function makeSchool() {
    const poolCalls = watchPool();
    const { world } = makeScene(drawGrid(['....', '....']));
    SceneUtilShow.init(world);
    world.single(NodeLib).nodeMap = [
        [
            prefab('school01', [
                ['cla01', 'cla01', 10],
                ['lib01', 'lib01', 20, { close: '1' }],
            ]),
            prefab(
                'cla01',
                [
                    ['cladesk', 'cla01_desk01', 1],
                    ['cladesk', 'cla01_desk02', 2, { close: '2' }],
                    ['', 'yard', 3],
                ],
                { listen: '1' },
            ),
            prefab('lib01', []),
        ],
    ];
    const tree = world.single(SceneNodeTree);
    const place = (pid: string, uname: string, loc?: [number[], number[], number[]]) => {
        world.single(SpriteCmd).value = { pid, uname, loc };
        return tree.getPreferObjByName(uname) as PnodeInstance;
    };
    return { world, tree, place, poolCalls };
}

afterEach(() => {
    PreferbModelLibs.getRecyclePool = () => undefined;
});

describe('the scene', () => {
    it('is created from its root, without closed nodes', () => {
        const { world, tree, place } = makeSchool();
        const notified: string[] = [];
        const created = world.fetchData(PreferbEntytyCreateCmd);
        created.addModifyListener(({ field }) => notified.push(`${field} ${created.data[field as 'use']?.uname}`));
        place('school01', 'school01');
        expect([...tree.get().keys()]).toEqual(['school01', 'school01$cla01', 'school01$cla01$cla01_desk01']);
        expect(notified).toEqual([
            'use school01$cla01$cla01_desk01',
            'use school01$cla01',
            'pre school01$cla01',
            'use school01',
        ]);
    });

    it('places an instance as its parent specifies, or as the command does', () => {
        const { place } = makeSchool();
        place('school01', 'school01');
        const at = (instance: PnodeInstance) => SceneUtil.getRealPositionByPre(instance);
        expect(at(place('cladesk', 'school01$cla01$cla01_desk02'))).toEqual({ x: 12, y: 0, z: 0 });
        expect(at(place('lib01', 'school01$lib01'))).toEqual({ x: 20, y: 0, z: 0 });
        const moved = place('lib01', 'school01$lib01', [
            [1, 2, 3],
            [0, 0, 0],
            [1, 1, 1],
        ]);
        expect(at(moved)).toEqual({ x: 1, y: 2, z: 3 });
    });

    it('makes an instance without a parent the root, and notifies of characters only once', () => {
        const { world, tree, place } = makeSchool();
        const created = world.single(PreferbEntytyCreateCmd);
        place('school01', 'school01');
        place('cla01', 'nobody$cla09');
        expect(tree.root?.uname).toBe('cla09');
        created.use = undefined;
        place('cla01', 'school01$p_mod_student01');
        expect([created.use, created.pre?.uname]).toEqual([undefined, 'school01$p_mod_student01']);
    });

    it('removes an instance with everything in it, children first, and its entities', () => {
        const { world, tree, place } = makeSchool();
        place('school01', 'school01');
        const entity = world.createEntity(Entity);
        const index = world.single(PreferbEntytyIndex);
        index.addEntry(entity, 'school01$cla01$cla01_desk01');
        const removed: (string | undefined)[] = [];
        world.fetchData(SceneNodeTree).addModifyListener(({ field }) => {
            if (field === 'currentDelPerferb') removed.push(tree.currentDelPerferb?.uname);
        });
        world.single(PreferbEntytyDestroyCmdC).uname = 'school01$cla01';
        expect(removed).toEqual([undefined, 'school01$cla01$cla01_desk01', 'school01$cla01']);
        expect([tree.size(), tree.root?.children.length]).toEqual([1, 0]);
        expect(world.fetchEntity(Entity)?.has(entity)).toBe(false);
        expect(index.getEntryByUname('school01$cla01$cla01_desk01')).toBeUndefined();
    });

    it('replaces an instance with the same name', () => {
        const { tree, place } = makeSchool();
        place('school01', 'school01');
        const old = tree.getPreferObjByName('school01$cla01');
        const made = place('cla01', 'school01$cla01');
        expect(made).not.toBe(old);
        expect(tree.root?.children).toEqual([made]);
        expect(tree.size()).toBe(3);
    });
});

describe('the 3D scene', () => {
    it('follows after the command for it, parents first', () => {
        const { world, place, poolCalls } = makeSchool();
        place('school01', 'school01');
        expect(poolCalls).toEqual([]);
        world.single(CreateTransfomNodeTreeCmd).create = true;
        expect(poolCalls.splice(0)).toEqual([
            'node school01 in undefined',
            'node school01$cla01 in school01',
            'node school01$cla01$cla01_desk01 in school01$cla01',
        ]);
        world.single(CreateSceneModelsTreeCmd).create = true;
        expect(poolCalls.splice(0)).toEqual(['cladesk as school01$cla01$cla01_desk01 in school01$cla01$cla01_desk01']);

        place('cladesk', 'school01$cla01$cla01_desk02');
        world.single(PreferbEntytyDestroyCmdC).uname = 'school01$cla01$cla01_desk02';
        expect(poolCalls).toEqual([
            'node school01$cla01$cla01_desk02 in school01$cla01',
            'cladesk as school01$cla01$cla01_desk02 in school01$cla01$cla01_desk02',
            'no model school01$cla01$cla01_desk02',
            'no node school01$cla01$cla01_desk02',
        ]);
        expect(world.single(PreferbModelLibs).getPosition('school01$cla01')).toEqual([10, 0, 0]);
    });
});
