/*
 * Tests models from the file request to disposal, with Babylon's NullEngine instead of a GPU and
 * an in-memory map instead of a server. The map holds bytes by path, and a list records the paths
 * that were asked for; all tests share both. Before each test a new scene is created, the desk and
 * door files are written again and the list is emptied. Other files stay in the map and loaded
 * buffers stay cached by name, so a test that needs a first load uses file names of its own.
 */
import { Bone } from '@babylonjs/core/Bones/bone';
import { Skeleton } from '@babylonjs/core/Bones/skeleton';
import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { Matrix } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Scene as StockScene } from '@babylonjs/core/scene';
import { Crowd } from 'engine/crowd/crowd';
import { encodePoseTable, rowBytesOf } from 'engine/crowd/pose_table';
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { RES_FILE } from 'zu_utils/res/kinds';
import { ResTab, register } from 'zu_utils/res/res_mgr';
import { AnimationGroupChange } from './animation_group_change';
import { nightOf } from './look/light';
import { schoolLightFile } from './look/light_file';
import type { ModelObj } from './model_obj';
import { addAnimations } from './render3d/anim_file';
import { Engine } from './render3d/engine';
import { initExtends } from './render3d/extend';
import { Geometry } from './render3d/geometry';
import { ZU_material } from './render3d/zu_material';
import { SceneStruct } from './scene_struct';
import { LoaderTool, setResPath } from './scene_tool';

const files = new Map<string, Uint8Array>();
const requests: string[] = [];
const encode = (json: unknown) => new TextEncoder().encode(JSON.stringify(json));

/** Returns a glTF file with one triangle, and adds its buffer to `files`. `more` replaces properties. */
const triangle = (name: string, more: object = {}, extras: object = { leftHanded: true }) => {
    // Nine floats take 36 bytes and four 16-bit indices take 8, together the 44 bytes of the
    // buffer. The fourth index pads the length to a multiple of 4; the accessor reads three.
    const positions = Float32Array.of(0, 0, 0, 1, 0, 0, 0, 2, 0);
    const indices = Uint16Array.of(0, 1, 2, 0);
    files.set(
        `3d/models/${name}.mesh.bin`,
        new Uint8Array([...new Uint8Array(positions.buffer), ...new Uint8Array(indices.buffer)]),
    );
    return {
        asset: { version: '2.0', extras },
        scene: 0,
        scenes: [{ nodes: [0] }],
        nodes: [{ name: 'body', mesh: 0, translation: [0, 0, 3] }],
        meshes: [{ primitives: [{ attributes: { POSITION: 0 }, indices: 1, material: 0 }] }],
        materials: [{ name: 'BASE' }],
        accessors: [
            { bufferView: 0, componentType: 5126, count: 3, type: 'VEC3', min: [0, 0, 0], max: [1, 2, 0] },
            { bufferView: 1, componentType: 5123, count: 3, type: 'SCALAR' },
        ],
        bufferViews: [
            { buffer: 0, byteLength: 36 },
            { buffer: 0, byteOffset: 36, byteLength: 6 },
        ],
        buffers: [{ uri: `${name}.mesh.bin`, byteLength: 44 }],
        ...more,
    };
};

/**
 * Returns a glTF object whose body slides along x within 2 seconds, to 4 in "open" and to -4 in
 * "close". The binary files are stored here, but the caller must encode and store the glTF itself.
 */
const door = () => {
    const gltf = triangle('door');
    const turn = (to: number) => [
        { node: 0, path: 'translation' as const, times: [0, 2], values: [0, 0, 3, to, 0, 3] },
    ];
    const keys = addAnimations(gltf, 'door.anim.bin', [
        { name: 'open', tracks: turn(4) },
        { name: 'close', tracks: turn(-4) },
    ]);
    files.set('3d/models/door.anim.bin', keys);
    return gltf;
};

let scene: SceneStruct;
/**
 * The file name doubles as the model's name, which some tests compare later.
 */
const model = (fileName: string, options = {}) => scene.insertMesh(fileName, { fileName, ...options });

beforeAll(() => {
    setResPath('3d/');
    register(
        RES_FILE,
        async (_tab: ResTab, _kind: string, name: string) => {
            // Recorded before the lookup, so that failed requests count too.
            requests.push(name);
            const file = files.get(name);
            // Acts like a failed download until a test adds the file.
            if (!file) throw new Error(`no file ${name}`);
            return file as Uint8Array<ArrayBuffer>;
        },
        undefined,
        () => 1,
        true,
    );
    initExtends();
    Engine.prepare(new ResTab());
});

beforeEach(() => {
    // NullEngine needs no canvas or WebGL context. The cast is needed because `SceneStruct`
    // expects the project's own engine.
    scene = new SceneStruct('test', new NullEngine() as unknown as Engine);
    // `triangle` and `door` also store their binary files again, which a test may have removed.
    files.set('3d/models/desk.gltf', encode(triangle('desk')));
    files.set('3d/models/door.gltf', encode(door()));
    requests.length = 0;
    // Keeps expected messages out of the output and lets tests read them. Calls can remain from an
    // earlier test, so tests look at the last ones or clear the spy first.
    vi.spyOn(console, 'error').mockImplementation(() => {});
    vi.spyOn(console, 'warn').mockImplementation(() => {});
});

describe('a model', () => {
    it('is the same whether it was set up before or after its file was loaded', async () => {
        const setUp = (one: ModelObj) => {
            one.setPosition([1, 2, 3]);
            one.setRotate([0, Math.PI / 2, 0]);
            one.setScale([2, 2, 2]);
            one.setEnabled(false);
            one.setAnim({ animName: 'close', isLoop: true, speed: 2, fromPercent: 0.5 });
        };
        const [before, after] = [model('door'), model('door')];
        // This model gets its settings while its file is still being requested, so they must be
        // kept and applied once it is loaded. The other one gets them afterwards.
        setUp(before);
        await Promise.all([before.loadPromise, after.loadPromise]);
        setUp(after);
        const stateOf = ({ rootImpl, animation }: ModelObj) => {
            const { position, rotationQuaternion, scaling } = rootImpl!;
            const [playing] = animation!.animatables;
            return [
                [...position.asArray(), ...rotationQuaternion!.asArray(), ...scaling.asArray()],
                [rootImpl!.isEnabled(), animation!.name, playing.fromFrame, playing.toFrame, playing.speedRatio],
            ];
        };
        expect(stateOf(before)).toEqual(stateOf(after));
        // `fromPercent` 0.5 of an animation of 2 seconds gives the range from 1 to 2; the last
        // number is the speed.
        expect(stateOf(before)[1]).toEqual([false, 'close', 1, 2, 2]);
        // The settings apply to the root, so the body below it keeps the z of its file.
        expect(before.rootImpl!.getChildMeshes()[0].position.z).toBe(3);
    });

    it('plays its first animation with animDefault, even if another one was requested', async () => {
        const playing = model('door', { animDefault: true });
        playing.setAnim({ animName: 'close' });
        await playing.loadPromise;
        // The map keeps the order of the file, so the first value belongs to "open" and the second
        // to "close".
        expect([...playing.animationMap.values()].map((group) => !!group.isStarted)).toEqual([true, false]);
    });

    it('has no current animation after a missing one was requested', async () => {
        const one = model('door');
        await one.loadPromise;
        one.setAnim({ animName: 'open' });
        // The file has no "fly". The request must still end "open" and clear the current
        // animation, instead of leaving the old one running.
        one.setAnim({ animName: 'fly' });
        expect(one.animation).toBeUndefined();
        expect([...one.animationMap.values()].some((group) => group.isStarted)).toBe(false);
        // Must not throw although there is no current animation.
        one.stopAnim();
    });

    it('notifies listeners when an animation reaches a named moment', async () => {
        const gltf = door();
        // Marks second 1 of "open", the first animation of the file, with the moment "ajar".
        Object.assign((gltf as { animations?: object[] }).animations![0], { extras: { moments: { ajar: 1 } } });
        files.set('3d/models/event.gltf', encode(gltf));
        const one = model('event');
        one.setAnim({ animName: 'open' });
        const [listener, ofCopy] = [vi.fn(), vi.fn()];
        // The copy plays the same animation with a listener of its own. If both models shared
        // their events, `ofCopy` would be called when the original passes the moment.
        const copy = one.clone('copy')!;
        copy.setAnim({ animName: 'open' });
        await copy.addAnimationEventListen('ajar', ofCopy);
        // Just the first of the three calls adds a listener. The second repeats the same pair of
        // name and function, and "shut" is not a moment of the file; both end in a warning.
        for (const name of ['ajar', 'ajar', 'shut']) await one.addAnimationEventListen(name, listener);
        expect(vi.mocked(console.warn).mock.calls.slice(-2)).toEqual([
            ['再次相同监听 AnimationEvent - ajar, 被忽略'],
            ['AnimationEvent Not Found - shut'],
        ]);
        // No render loop runs here, so the animation is driven by hand. `_animate` takes the time
        // in milliseconds.
        const pass = (seconds: number) => one.animation!.animatables[0]._animate(seconds * 1000);
        // The first call sets the starting time of 10 seconds, so the others are at 0.5, 1.5 and
        // 1.8 seconds of the animation. The moment at 1 is passed once, between 0.5 and 1.5.
        [10, 10.5, 11.5, 11.8].map(pass);
        expect(listener).toHaveBeenCalledOnce();
        expect(ofCopy).not.toHaveBeenCalled();
    });

    it('finishes an animation before the next one if it has a change table', async () => {
        // Requested names need not be animation names: "shut" plays "close", and "fly" leads to an
        // animation that the file does not have.
        AnimationGroupChange.registAnimationGroupChnageCfg('door', {
            open: { to: 'open', isLoop: true },
            shut: { to: 'close', isLoop: false },
            fly: { to: 'none', isLoop: false },
        });
        const one = model('door', { workWithAnimationGroupChange: true });
        await one.loadPromise;
        const states = () => [...one.animationMap.values()].map(({ isPlaying }) => !!isPlaying);
        one.setAnim({ animName: 'open' });
        expect(states()).toEqual([true, false]);
        // The start callback repeats the request, as the change table demands: the first request
        // merely ends the loop of "open", and the second, made when "open" has ended, starts
        // "close".
        const shut = { animName: 'shut', startCall: vi.fn(() => one.setAnim(shut)), endCall: vi.fn() };
        one.setAnim(shut);
        // "open" plays on to its end; its loop is already switched off.
        expect([states(), one.animationMap.get('open')!.loopAnimation]).toEqual([[true, false], false]);
        // Stopping a group notifies its end observers before `stop` returns. They run `startCall`,
        // so "close" is already playing at the next check.
        one.animationMap.get('open')!.stop();
        expect([states(), shut.startCall.mock.calls.length]).toEqual([[false, true], 1]);
        one.animation!.stop();
        expect(shut.endCall).toHaveBeenCalledOnce();
        // The entry exists but its group does not, so nothing starts and the model is left without
        // a current animation.
        one.setAnim({ animName: 'fly' });
        expect([states(), one.animation]).toEqual([[false, false], undefined]);
    });

    it('attaches objects to its bones, whether requested before or after its file was loaded', async () => {
        const one = model('door');
        // The door's file has no skeleton, so one is built by hand and registered under the name
        // that the requests use.
        const skeleton = new Skeleton('arm', 'arm', scene.impl);
        new Bone('hand', skeleton, null, Matrix.Translation(1, 2, 3));
        one.skeletonMap.set('arm', skeleton);
        const place = { skeletonName: 'arm', boneName: 'hand', transform: { position: [0, 1, 0] } };
        // `modelOpt` asks `setAttach` to create the model itself. It stores the result in `model`
        // of this same object at once, since its `loadPromise` is read right after the call.
        const bag = { ...place, name: 'bag', modelOpt: { fileName: 'desk' }, model: undefined as ModelObj | undefined };
        one.setAttach(bag);
        await Promise.all([one.loadPromise, bag.model!.loadPromise]);
        const cup = new TransformNode('cup', scene.impl);
        one.setAttach({ ...place, mesh: cup });
        // Attaching may finish later than the load promises. The list is empty when no request is
        // waiting any more.
        await vi.waitFor(() => expect(one.attachOptList).toEqual([]));
        for (const node of [bag.model!.rootImpl!, cup]) {
            // The position is the one from the request, relative to the bone; the bone's own
            // offset of (1, 2, 3) does not enter it.
            expect([node.parent, node.position.asArray()]).toEqual([skeleton.bones[0], [0, 1, 0]]);
        }
    });

    it('of a person ignores objects on missing bones, even if attached before the poses were loaded', async () => {
        // Marks the body as a person. Its bones come from the pose table in the .sklai file, not
        // from a skeleton in the glTF file.
        const nodes = [{ name: 'body', mesh: 0, extras: { person: true } }];
        files.set('3d/models/folk.gltf', encode(triangle('folk', { nodes })));
        files.set(
            '3d/models/folk.sklai',
            encodePoseTable({ bones: ['hips'], clips: [], rows: 1, texels: new Uint8Array(rowBytesOf(1)) }),
        );
        const one = model('folk', { skeletonAnimOptimize: true });
        // Both requests are made before anything is loaded. The pose table has just the bone
        // "hips", so the belt finds its parent, while the wing's request for "back" must be
        // dropped and not wait forever.
        const [belt, wing] = ['hips', 'back'].map((boneName) => {
            const mesh = new TransformNode(boneName, scene.impl);
            one.setAttach({ boneName, mesh });
            return mesh;
        });
        await one.loadPromise;
        await vi.waitFor(() => expect(one.attachOptList).toEqual([]));
        expect([belt.parent?.name, wing.parent]).toEqual(['hips', null]);
    });

    it('has the particles described in its file, and so does a copy', async () => {
        const coins = { sprite: 'coin', color: 'FFC640', burst: 44, lasts: 1, speed: [6, 15], life: [1, 2] };
        const ways = [
            [-1, 0, 0],
            [1, 1, 0],
        ];
        // The emitters stand in the extras of the asset, beside `leftHanded`, not in those of a
        // node.
        const extras = { leftHanded: true, particles: [{ ...coins, size: [1, 2], directions: ways }] };
        files.set('3d/models/purse.gltf', encode(triangle('purse', {}, extras)));
        const one = model('purse');
        const copy = one.clone('copy')!;
        await Promise.all([one.loadPromise, copy.loadPromise]);
        // The emitter tells which model a system belongs to, and `manualEmitCount` shows that the
        // burst of 44 arrived from the file.
        const thrown = scene.impl.particleSystems.map((system) => [system.emitter, system.manualEmitCount]);
        expect(thrown).toEqual([one, copy].map(({ rootImpl }) => [rootImpl, 44]));
        for (const each of [one, copy]) each.dispose();
        // Disposing a model must also remove its particle systems from the scene.
        expect(scene.impl.particleSystems).toEqual([]);
    });

    it('leaves nothing behind when it is disposed before its file is loaded', async () => {
        const sparkling = 'eff_money04';
        // A skin, a joint and a material of its own give the file something of several kinds, so
        // that leftovers would show in the scene's lists below.
        const nodes = [{ name: 'body', mesh: 0, skin: 0, children: [1] }, { name: 'arm' }];
        const own = { materials: [{ name: 'paper' }], nodes, skins: [{ joints: [1] }] };
        files.set(`3d/models/${sparkling}.gltf`, encode(triangle(sparkling, own)));
        const one = model(sparkling);
        one.dispose();
        // The second call must have no effect.
        one.dispose();
        // Disposal does not cancel the load: the glTF file and its mesh buffer are still
        // requested, which makes two.
        await vi.waitFor(() => expect(requests).toHaveLength(2));
        // Gives the rest of the load time to run, so that nodes created too late would be noticed.
        await new Promise((done) => setTimeout(done, 20));
        expect(one.isLoaded).toBe(false);
        const { meshes, transformNodes, skeletons, materials, particleSystems } = scene.impl;
        expect([meshes, transformNodes, skeletons, materials, particleSystems]).toEqual([[], [], [], [], []]);
    });

    it('rejects at the first error, and is loaded by a retry together with its copies and poses', async () => {
        // Encoded now but stored later, so that the first attempt finds no glTF file. The mesh
        // buffer is already in the map.
        const late = encode(triangle('late'));
        const one = model('late', { skeletonAnimOptimize: true });
        const copy = one.clone('copy')!;
        copy.setPosition([1, 2, 3]);
        const loadedNames: string[] = [];
        // These callbacks outlast the rejection: they run when the retry succeeds, the original's
        // before the copy's.
        for (const each of [one, copy]) each.whenLoaded(({ name }) => loadedNames.push(name));
        // The copy waits for the original's file, so both fail with the same error.
        await Promise.all(
            [one, copy].map(({ loadPromise }) => expect(loadPromise).rejects.toThrow('no file 3d/models/late.gltf')),
        );
        files.set('3d/models/late.gltf', late);
        const poses = { bones: ['hips'], clips: [], rows: 1, texels: new Uint8Array(rowBytesOf(1)) };
        files.set('3d/models/late.sklai', encodePoseTable(poses));
        // `loadPromise` is read anew, because after the failure it is a different promise, which
        // settles with the retry.
        await Promise.all([one.loadPromise, copy.loadPromise]);
        // The poses may arrive later than the models, hence the separate wait of up to 5 seconds.
        await vi.waitFor(() => expect(Crowd.of(scene.impl).table?.bones).toEqual(['hips']), 5000);
        // The position was set on the copy before the failed attempt and must survive it.
        expect([loadedNames, copy.rootImpl!.position.asArray()]).toEqual([
            ['late', 'copy'],
            [1, 2, 3],
        ]);
    });

    it('is loaded although its callback throws, and can be copied', async () => {
        // Clearing drops the calls of earlier tests, so that the count at the end belongs to this
        // one.
        const log = vi.spyOn(console, 'error').mockClear();
        const insertedCall = () => {
            throw new Error('callback');
        };
        const one = model('door', { insertedCall });
        const loadedNames: string[] = [];
        for (const each of [one, one.clone('copy')!]) each.whenLoaded(({ name }) => loadedNames.push(name));
        await vi.waitFor(() => expect(loadedNames).toEqual(['door', 'copy']));
        // Two models were loaded but one error was logged, so the copy does not fail in the
        // callback again.
        expect(log).toHaveBeenCalledOnce();
    });

    it('rejects with the reason if it can never be loaded', async () => {
        // A model that is created with a file starts loading at once and refuses a second request.
        // The message says that loading was already done at creation.
        await expect(model('desk').loadAsync({ fileName: 'desk' })).rejects.toBe('已在创建时进行加载');
        // A model inserted without options has no file to copy, so the promise of its copy rejects
        // instead of waiting. The message says that it cannot be cloned.
        await expect(scene.insertMesh('empty').clone('copy')!.loadPromise).rejects.toBe('无法clone');
    });
});

describe('a file that fails', () => {
    it.each(['door.mesh.bin', 'door.anim.bin'])(
        'because of a missing buffer is loaded at the next try, and leaves nothing behind before: %s',
        async (name) => {
            const path = `3d/models/${name}`;
            const bytes = files.get(path)!;
            // The load must fail at this buffer, while the other one stays available, so part of
            // the model could already have been built. The bytes are kept for the second try.
            files.delete(path);
            // Buffers that were loaded before stay cached by name, so the test needs one with a new name.
            const gltf = JSON.parse(
                new TextDecoder().decode(files.get('3d/models/door.gltf')!).replaceAll(name, `late_${name}`),
            );
            const late = `late_${name}`;
            // The model gets a new name as well, such as late_door.mesh.bin, so that its glTF file
            // is also loaded for the first time.
            files.set(`3d/models/${late}.gltf`, encode(gltf));
            await expect(model(late).loadPromise).rejects.toThrow(late);
            const { meshes, transformNodes, animationGroups } = scene.impl;
            expect([meshes, transformNodes, animationGroups]).toEqual([[], [], []]);
            // Stored under the new name for the second try, and under the old one to undo the
            // deletion.
            files.set(`3d/models/${late}`, bytes);
            files.set(path, bytes);
            const again = model(late);
            await again.loadPromise;
            expect([...again.animationMap.keys()]).toEqual(['open', 'close']);
            expect(again.rootImpl!.getChildMeshes()[0].getTotalVertices()).toBe(3);
        },
    );

    it('because a mesh has no geometry leaves nothing behind', async () => {
        // The primitive has no attributes, so the load fails after the file itself was read. The
        // material is not called BASE, because a shared material stays in the scene by design and
        // would hide a leftover.
        const meshes = [{ primitives: [{ material: 0 }] }];
        const shapeless = triangle('shapeless', { meshes, materials: [{ name: 'paper' }] });
        files.set('3d/models/shapeless.gltf', encode(shapeless));
        await expect(model('shapeless').loadPromise).rejects.toThrow('Attributes are missing');
        expect([scene.impl.meshes, scene.impl.materials]).toEqual([[], []]);
    });
});

describe('copies', () => {
    it('share one hidden mesh without any request, and dispose it with the last of them', async () => {
        const first = model('door', { rayID: 7 });
        const again = model('door');
        await Promise.all([first.loadPromise, again.loadPromise]);
        // Emptied after both originals are loaded, so an entry below could come from the copies
        // alone.
        requests.length = 0;
        // The second argument becomes the copy's `rayID`, which is compared with the index below.
        const copies = Array.from({ length: 10 }, (_, i) => first.clone(`door${i}`, i)!);
        copies.forEach((copy, i) => {
            copy.setPosition([i, 0, 0]);
            copy.setAnim({ animName: i % 2 ? 'open' : 'close' });
        });
        await Promise.all(copies.map((copy) => copy.loadPromise));
        expect(requests).toEqual([]);
        expect(scene.impl.geometries).toHaveLength(1);
        // The bodies of the two originals come first, so copy i has its body at index i + 2.
        const bodies = [first, again, ...copies].map((one) => one.rootImpl!.getChildMeshes()[0] as InstancedMesh);
        expect(new Set(bodies.map((body) => body.sourceMesh)).size).toBe(1);
        expect(copies.map((copy) => copy.rootImpl!.position.x)).toEqual(copies.map((_, i) => i));
        expect(bodies.slice(2).map((body) => body.rayID)).toEqual(copies.map((_, i) => i));
        copies.forEach((copy, i) => {
            const [moved] = copy.animation!.targetedAnimations;
            // The animation must move the copy's own body, not that of the model it was cloned
            // from.
            expect([copy.animation!.name, moved.target]).toEqual([i % 2 ? 'open' : 'close', bodies[i + 2]]);
        });

        // Blending is a flag of the animation object, which Babylon's cloned groups share by
        // default. That just "door1" has it afterwards shows that the model got animations of its
        // own.
        Object.assign(copies[1], { changeAnimEnableBlending: true, changeAnimBlendSpeed: 0.1 });
        copies[1].setAnim({ animName: 'open' });
        const blends = (one: ModelObj) => one.animationMap.get('open')!.targetedAnimations[0].animation.enableBlending;
        expect([first, ...copies].filter(blends).map(({ name }) => name)).toEqual(['door1']);

        const [source] = bodies.map((body) => body.sourceMesh);
        for (const one of [first, ...copies]) one.dispose();
        // `again` still uses the hidden source mesh, so it stays with one instance. Disposing that
        // last model must remove the source as well.
        expect([source.isDisposed(), source.instances.length]).toEqual([false, 1]);
        again.dispose();
        expect([source.isDisposed(), scene.impl.meshes.length]).toEqual([true, 0]);
    });

    it('keep the materials of their file until no model uses them', async () => {
        files.set('3d/models/own.gltf', encode(triangle('own', { materials: [{ name: 'paper' }] })));
        const first = model('own');
        const copy = first.clone('copy')!;
        await copy.loadPromise;
        // `ref` counts the copies and not the original: 1 with one copy, and 0 once that copy is
        // disposed.
        expect([first.isClone, copy.isClone, first.cloneInfo.ref]).toEqual([false, true, 1]);
        const { material } = first.rootImpl!.getChildMeshes()[0];
        // The original goes first, to show that the copy alone keeps the material alive.
        first.dispose();
        expect(scene.impl.materials).toContain(material);
        expect(copy.rootImpl!.getChildMeshes()[0].material).toBe(material);
        copy.dispose();
        expect(first.cloneInfo.ref).toBe(0);
        expect(scene.impl.materials).not.toContain(material);
    });
});

describe('a material', () => {
    it('can be of a type that the game registers', async () => {
        const read = vi.fn(async () => {});
        const create = (name: string, { glows }: { glows: number }, on: StockScene) =>
            Object.assign(new StandardMaterial(name, on), { alpha: glows });
        ZU_material.regist('ghost', create, read);
        // `type` selects the registered functions. The other settings are passed on to `create`,
        // which here turns `glows` 0.5 into the alpha checked below.
        const sheet = { name: 'sheet', extensions: { ZU_material: { type: 'ghost', glows: 0.5 } } };
        files.set('3d/models/ghost.gltf', encode(triangle('ghost', { materials: [sheet] })));
        const ghost = model('ghost');
        await ghost.loadPromise;
        const { material } = ghost.rootImpl!.getChildMeshes()[0];
        expect([material?.name, material?.alpha]).toEqual(['sheet', 0.5]);
        // The reader gets the path of the extension within the file, and the material that
        // `create` returned.
        expect(read).toHaveBeenCalledWith(expect.anything(), '/materials/0/ZU_material/', expect.anything(), material);
    });

    it('of such a type is shared by its key, until its textures fail or no model uses it', async () => {
        const read = vi.fn(async () => {});
        ZU_material.regist(
            'wood',
            (name: string, _says: object, on: StockScene) => new StandardMaterial(name, on),
            read,
        );
        // Loads a model whose "wood" material has the given settings, and returns it with the
        // material that its mesh received.
        const show = async (folder: string, name: string, says: object = {}) => {
            const material = { name, extensions: { ZU_material: { type: 'wood', ...says } } };
            // A uri counts from the folder of the glTF file, so the folder that `triangle` would
            // put in front must be left out.
            const buffers = [{ uri: `${name}.mesh.bin`, byteLength: 44 }];
            const gltf = triangle(folder + name, { materials: [material], buffers });
            files.set(`3d/models/${folder}${name}.gltf`, encode(gltf));
            const shown = scene.insertMesh(name, { path: folder, fileName: name });
            await shown.loadPromise;
            return { shown, material: shown.rootImpl!.getChildMeshes()[0].material };
        };
        const picture = { index: 0 };
        // The chair shares the desk's material despite its `instanceID`, and the cook shares the
        // pupil's. Lighting, a texture offset or, for the cap, the `instanceID` lead to a separate
        // one.
        const [desk, chair, shiny, cut, pupil, cook, own] = await Promise.all([
            show('v2/', 'desk', { diffuseTexture: picture }),
            show('v2/', 'chair', { diffuseTexture: picture, instanceID: 'chairs' }),
            show('v2/', 'shiny', { diffuseTexture: picture, disableLighting: true }),
            show('v2/', 'cut', { diffuseTexture: { ...picture, offset: [0.5, 0] } }),
            show('mod/', 'pupil'),
            show('mod/', 'cook'),
            show('mod/', 'cap', { instanceID: 'cap' }),
        ]);
        const different = [desk, shiny, cut, pupil, own].map(({ material }) => material);
        expect(new Set(different).size).toBe(different.length);
        expect([chair.material, cook.material]).toEqual([desk.material, pupil.material]);

        // The chair still uses the desk's material, so the stool must receive the same one.
        desk.shown.dispose();
        expect((await show('v2/', 'stool', { diffuseTexture: picture })).material).toBe(chair.material);
        // With the pupil and the cook gone, nothing uses their material any more, so the teacher
        // must get a new one.
        pupil.shown.dispose();
        cook.shown.dispose();
        expect((await show('mod/', 'teacher')).material).not.toBe(pupil.material);
        // Fails just the next read, which is the arch's.
        read.mockRejectedValueOnce(new Error('no line'));
        const paint = { instanceID: 'paint' };
        // The two calls run one after the other. The arch is still loaded, but its failed material
        // must not stay under the key "paint", so the gate gets a new one, which the fence then
        // shares.
        const [broken, whole] = [await show('', 'arch', paint), await show('', 'gate', paint)];
        expect(whole.material).not.toBe(broken.material);
        expect((await show('', 'fence', paint)).material).toBe(whole.material);
    });
});

describe('an ordinary glTF file', () => {
    it('is mirrored below an untransformed root, and each copy has its own morph targets', async () => {
        // The empty extras at the end leave out `leftHanded`, which makes this an ordinary glTF
        // file that has to be mirrored.
        const plain = triangle(
            'plain',
            {
                materials: [{ name: 'paper', pbrMetallicRoughness: { baseColorFactor: [1, 0, 0, 1] } }],
                meshes: [
                    {
                        primitives: [
                            {
                                attributes: { POSITION: 0 },
                                indices: 1,
                                material: 0,
                                targets: [{ POSITION: 0 }, { POSITION: 0 }],
                            },
                        ],
                    },
                ],
            },
            {},
        );
        // Each of the two keys holds one weight per target: 0 and 1 at the start, 0.5 and 0.25 at
        // second 1. The loader splits them by target, into 0 to 0.5 and 1 to 0.25.
        const keys = addAnimations(plain, 'plain.anim.bin', [
            { name: 'grow', tracks: [{ node: 0, path: 'weights', times: [0, 1], values: [0, 1, 0.5, 0.25] }] },
        ]);
        files.set('3d/models/plain.anim.bin', keys);
        files.set('3d/models/plain.gltf', encode(plain));
        const first = model('plain');
        const copy = first.clone('copy')!;
        await copy.loadPromise;
        const [body, other] = [first, copy].map((one) => one.rootImpl!.getChildMeshes()[0] as AbstractMesh);
        // The mirroring must sit below the root, so that the root's own transform stays free for
        // the game.
        expect(first.rootImpl!.rotationQuaternion).toBeNull();
        // Compared loosely, because mirroring can produce -0, which `toEqual` distinguishes from
        // 0.
        expect(body.getAbsolutePosition().asArray()).toEqual(
            [0, 0, 3].map((value) => expect.closeTo(value === 3 ? 3 : 0)),
        );
        expect(
            first.animationMap
                .get('grow')!
                .targetedAnimations.map(({ animation }) => animation.getKeys().map((key) => key.value)),
        ).toEqual([
            [0, 0.5],
            [1, 0.25],
        ]);
        // Influences belong to the targets, so a shared manager would pass this change on to the
        // copy.
        body.morphTargetManager!.getTarget(0).influence = 1;
        expect(other.morphTargetManager!.getTarget(0).influence).toBe(0);
    });
});

describe('the model of the lights', () => {
    it('leaves no light behind after a failed try, and fades from day to night and back', async () => {
        const parts = [...schoolLightFile()].map(([name, bytes]) => [`3d/models/${name}`, bytes] as const);
        // At first just the glTF file is stored, so the load fails at the buffer with the
        // animation keys.
        for (const [path, bytes] of parts) if (path.endsWith('.gltf')) files.set(path, bytes);
        const lights = model('light_school01');
        await expect(lights.loadPromise).rejects.toThrow('anim.bin');
        expect(scene.impl.lights).toEqual([]);
        for (const [path, bytes] of parts) files.set(path, bytes);
        await lights.loadPromise;
        expect([...lights.animationMap.keys()]).toEqual(['day', 'night']);
        const sun = scene.impl.getLightByName('light_all')!;
        // Cloned, because changing `night` writes the new colour into the same `diffuse` object.
        const byDay = sun.diffuse.clone();
        // Frames count seconds here, so frame 5 is the end of the fade.
        lights.animationMap.get('night')!.start(false).goToFrame(5);
        // The sun hangs below the file's node, which is the first child of the model's root.
        expect([nightOf(scene.impl), sun.parent]).toEqual([1, lights.rootImpl!.getChildren()[0]]);
        lights.animationMap.get('day')!.start(false).goToFrame(5);
        expect([nightOf(scene.impl), sun.diffuse.equals(byDay)]).toEqual([0, true]);
    });
});

describe('a load without a promise', () => {
    it('reads from the folder of its type, and only logs errors', async () => {
        const request = (fileName: string) => ({ scene, path: 'a/', fileName, loaded: vi.fn(), appened: vi.fn() });
        const [mesh, effect, whole, none] = ['desk', 'spark', 'plaza', 'none'].map(request);
        // Each of the three loading functions has its own folder. The glTF files are stored in
        // that folder alone, so a request to another one would fail.
        for (const [folder, name] of [
            ['models', 'desk'],
            ['effects', 'spark'],
            ['scenes', 'plaza'],
        ]) {
            files.set(`3d/${folder}/a/${name}.gltf`, encode(triangle(name)));
            // `triangle` stores the mesh buffer in the folder of the models, but the uri counts
            // from the glTF file, so the buffer is needed in this folder too.
            files.set(`3d/${folder}/a/${name}.mesh.bin`, files.get(`3d/models/${name}.mesh.bin`)!);
        }
        LoaderTool.insertMesh(mesh);
        LoaderTool.insertEffect(effect);
        LoaderTool.loadScene(whole);
        // No file is stored under this name. Without a promise to reject, the error can be seen in
        // the log alone.
        LoaderTool.insertMesh(none);
        await vi.waitFor(() => {
            // A whole scene reports its end through `appened`, the other two through `loaded`.
            for (const callback of [mesh.loaded, effect.loaded, whole.appened]) expect(callback).toHaveBeenCalledOnce();
            expect(console.error).toHaveBeenCalledWith('a/none.gltf failed:', expect.anything());
        });
    });
});

describe('a geometry that was not loaded from a file', () => {
    it('is shared like any other, and notifies its listeners once it is complete', async () => {
        const { loader } = Engine;
        const shape = new Geometry('box', scene.impl, loader, 3);
        const listener = vi.fn();
        shape.addAttrsOKListen(listener);
        expect(listener).not.toHaveBeenCalled();
        // Completes the geometry and calls the waiting listener. One that is added afterwards is
        // called at once, which makes two calls.
        shape.attrsOKCall();
        shape.addAttrsOKListen(listener);
        expect(listener).toHaveBeenCalledTimes(2);
        loader.createGeometry(shape);
        // The geometry is found under its name followed by the number 3. The function for building
        // it rejects, so the result has to be the registered one.
        expect(await loader.loadGeometry('box3', () => Promise.reject(new Error('built again')))).toBe(shape);
    });
});

describe('a child model', () => {
    it('is attached as soon as both models are loaded', async () => {
        // The lamp is inserted without options, so it loads nothing until `loadAsync` is called
        // below.
        const [desk, lamp] = [model('desk'), scene.insertMesh('lamp')];
        const results: unknown[] = [];
        desk.setChildModelOpt({ model: lamp, transform: { position: [0, 1, 0] } });
        // Here the desk creates the child itself. The callback records whether that child was
        // loaded at the time of the call.
        desk.setChildModelOpt({
            modelOpt: { fileName: 'door' },
            successCall: (entry) => results.push(entry.model?.isLoaded),
        });
        await desk.loadPromise;
        // The desk does not wait for its children: it is loaded while the lamp has no root yet.
        expect(lamp.rootImpl).toBeUndefined();
        await lamp.loadAsync({ fileName: 'desk' });
        await vi.waitFor(() => expect(results).toEqual([true]));
        // The list keeps the order of the requests, so index 1 is the door.
        const child = desk.childOptList[1].model!;
        expect([lamp.rootImpl!.parent, child.rootImpl!.parent]).toEqual([desk.rootImpl, desk.rootImpl]);
        expect(lamp.rootImpl!.position.y).toBe(1);
        desk.dispose();
        // Disposing the parent disposes both children, even the lamp, which was created outside
        // the desk.
        expect([lamp.isDisposed, child.isDisposed]).toEqual([true, true]);
    });
});
