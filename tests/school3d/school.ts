/*
 * Builds the school's scene and world inside a browser page and puts a small set of controls on
 * window.school for tests. openSchoolPage opens the page and runs setUp in it, which replaces file
 * loading and storage, reads the tables, creates canvas, scene and pool, and then starts the
 * world. The order matters, as later steps use what earlier ones have set. Afterwards nothing here
 * advances by itself: run and until simulate frames, while render and settle draw. The loaders and
 * settle share one counter of unfinished loads.
 */
import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import type { World } from 'zu_utils/util/ecs';
import type { Game } from '../game';
import { openPackages } from '../packages';

/** The school in a page without any screen over it. */
export interface SchoolPage {
    world: World;
    scene: SceneStruct;
    camera: FreeCamera;
    /** Simulates this number of frames as fast as possible. */
    run(frames: number): void;
    /** Simulates the school until a second of the day. */
    until(second: number): void;
    /** Points the camera at a place. `size` is half the height of the visible area. */
    look(x: number, z: number, size: number): void;
    render(): void;
    /** Draws until everything has loaded, with the light for the time of day. */
    settle(): Promise<void>;
}

declare global {
    interface Window {
        school: SchoolPage;
    }
}

/**
 * Runs in the page, where Playwright sends it as source text. It therefore cannot use values from
 * this module, only types, which vanish, and fetches what it needs through _$zu.require.
 */
export const setUp = async () => {
    const { SceneManager } = _$zu.require('zu_babylon/scene');
    const { setResPath } = _$zu.require('zu_babylon/scene_base');
    const { CameraTool } = _$zu.require('zu_babylon/scene_tool');
    const { RES_FILE, RES_IMAGE } = _$zu.require('zu_utils/res/kinds');
    const { register } = _$zu.require('zu_utils/res/res_mgr');
    const { parseCfg } = _$zu.require('zu_utils/util/cfg_parse');
    const { HexUtil } = _$zu.require('zu_common/hexmapruntime/hexutil');
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { RecyclePool } = _$zu.require('app_b/scene/optimize/recycle_pool');
    const { NpcShadowModel } = _$zu.require('app_b/scene/optimize/optimize_npc_shadow');
    const { boundingBoxInit, sceneInstanceControl } = _$zu.require('app_b/scene/optimize_init');
    const { createCamera, loadMainScene } = _$zu.require('app_b/utils/scene_load_tool');
    const { sceneCoordinateProjectionTransformation } = _$zu.require('app_b/utils/scene_tool');
    const { ParticleModelManage, RecoveryPool } = _$zu.require('app_b/scene/manage/particle_model_manage');
    const { AnimationManage } = _$zu.require('app_b/scene/manage/preformed_animation_manage');
    const { Interaction } = _$zu.require('app_b/scene/manage/interaction_manage');
    const { liveSystems } = _$zu.require('app_b/scene/world_content');
    const { startSchool } = _$zu.require('app_b/scene/start_school');
    const { TimelineC } = _$zu.require('app_b/scene/component/timeline_c');
    const { LIGHTCLOSE, LIGHTOPEN } = _$zu.require('app_b/constant/school_con');
    const { LoginMainEndCmdC } = _$zu.require('app_b/ecs/component/school_fun_c');
    const { PreferbModelLibs } = _$zu.require('zu_common/scene_show/component/scene_show_c');
    const { SceneUtilShow } = _$zu.require('zu_common/scene_show/scene_show_util');
    const { FrameTime } = _$zu.require('zu_common/scene/single/global');
    const { calcRun } = _$zu.require('zu_common/scene/util/init_util');
    const { ZUSYS } = _$zu.require('zu_sys/index');

    const read = async (path: string) => {
        const answer = await fetch(`/${path}`);
        // fetch also resolves for answers such as 404, so the status is checked here and the path
        // named in the error.
        if (!answer.ok) throw new Error(`${answer.status} ${path}`);
        return answer;
    };
    // Number of resource loads under way. It is lowered in a finally block, so a failed load does
    // not keep settle waiting forever.
    let loading = 0;
    const counted = async <T>(work: Promise<T>) => {
        loading++;
        try {
            return await work;
        } finally {
            loading--;
        }
    };
    const readBytes = async (path: string) => new Uint8Array(await (await read(path)).arrayBuffer());
    const readImage = async (path: string) => {
        const image = new Image();
        image.src = `/${path}`;
        // Waits until the image is decoded and ready to draw, and rejects if it cannot be loaded.
        await image.decode();
        return image;
    };
    register(
        RES_FILE,
        (_tab: unknown, _kind: unknown, path: string) => counted(readBytes(path)),
        undefined,
        () => 1,
        true,
    );
    register(
        RES_IMAGE,
        (_tab: unknown, _kind: unknown, path: string) => counted(readImage(path)),
        undefined,
        () => 1,
        true,
    );
    // Storage in memory, filled with a seed so that the school starts from a fixed value. Every
    // store created shares this map, and it is gone when the page closes. Written values are
    // cloned, so later changes to the game's object do not reach what was saved.
    const kept = new Map<string, unknown>([['seed', 7]]);
    ZUSYS.Store.createStore = async () => ({
        read: async (key: string) => kept.get(key),
        has: async (key: string) => kept.has(key),
        write: async (key: string, value: unknown) => void kept.set(key, structuredClone(value)),
        delete: async (key: string) => void kept.delete(key),
    });

    const tables = ['app_a', 'app_b', 'app_c'].map(async (name) => (await read(`${name}/${name}.jcfg`)).json());
    // The tables are fetched at the same time but parsed strictly one after another, in the order
    // of the names above.
    for (const files of await Promise.all(tables)) for (const file of Object.values(files)) await parseCfg(file);
    const grid = await (await read('res_3d/griddata_new.json')).json();
    // The fourth entry of a cell is an index into cellKeys and is replaced by the key itself: an
    // entry of 2 becomes cellKeys[2]. This has to happen before the grid is created.
    for (const cell of grid.cells) cell[3] = grid.cellKeys[cell[3]];
    HexUtil.createGridFormatByJson(grid);

    const canvas = document.createElement('canvas');
    // The drawing buffer is measured in device pixels and the style in page pixels: at a width of
    // 390 and a ratio of 2, the buffer is 780 wide.
    canvas.width = innerWidth * devicePixelRatio;
    canvas.height = innerHeight * devicePixelRatio;
    canvas.style.cssText = `display: block; width: ${innerWidth}px; height: ${innerHeight}px`;
    document.body.append(canvas);
    // The first request fixes a context's attributes; later requests of the same type return this
    // context and ignore theirs. preserveDrawingBuffer keeps the picture readable after it was
    // shown.
    canvas.getContext('webgl', { antialias: true, preserveDrawingBuffer: true, stencil: true });
    setResPath('res_3d/');
    SceneManager.init(canvas);
    const scene: SceneStruct = SceneManager.createScene('MAIN_SCENE');
    SchoolScene.sceneStruct = scene;
    boundingBoxInit();
    Interaction.init();
    const camera = createCamera();
    sceneInstanceControl();
    const [light] = await Promise.all([loadMainScene(), NpcShadowModel.Init(scene)]);
    const pool = new RecyclePool(scene);
    SchoolScene.recycle = pool;
    // Both getters are pointed at the same pool as SchoolScene.recycle, so an object created
    // through one can be found through the others.
    PreferbModelLibs.getRecyclePool = () => pool;
    RecoveryPool.getRecyclePool = () => pool;

    // Removes the systems that need a screen, except those that show the school itself.
    const shown = ['loadShowSys', 'modelShowSys', 'schoolShowSys'];
    // Entries that are strings stay whatever their key is. The shared object itself is changed, so
    // this has to come before startSchool. Deleting is harmless to the loop, which walks over a
    // copied list of entries.
    for (const [key, place] of Object.entries(liveSystems)) {
        if (typeof place !== 'string' && !shown.includes(key)) delete liveSystems[key];
    }
    // The callback works with the world it is given, because the constant on this line has no
    // value until startSchool has finished.
    const world = await startSchool({
        show(made: World) {
            SceneUtilShow.init(made);
            ParticleModelManage.init();
            AnimationManage.init(light);
        },
    });
    scene.active();
    SceneManager.setMainScene(scene);
    world.single(LoginMainEndCmdC).state = true;

    const frame = world.single(FrameTime);
    const render = () => SceneManager.renderLoop();
    const page: SchoolPage = {
        world,
        scene,
        camera,
        run(frames) {
            // The limit is counted from the current frame: at frame 1000, run(63) stops at 1063.
            frame.maxCount = frame.count + frames;
            calcRun(world);
            // Lifts the limit again, so that it does not hold back frames simulated by other
            // means.
            frame.maxCount = Number.MAX_SAFE_INTEGER;
        },
        until(second) {
            const { schoolTimeInfo } = world.single(TimelineC);
            // Compares for equality after steps of 63 frames and gives up after 720 of them
            // without an error, so a second that never occurs just simulates that long.
            for (let i = 0; i < 720 && schoolTimeInfo.sec !== second; i++) page.run(63);
        },
        look(x, z, size) {
            // The camera looks at the ground from an angle, so the place is first converted into
            // the camera position that shows it. The height stays as it is.
            const at = sceneCoordinateProjectionTransformation(x, z);
            camera.position.x = at.x;
            camera.position.z = at.z;
            CameraTool.changeCameraOrth(camera, size, canvas.width, canvas.height);
        },
        render,
        async settle() {
            const { sec } = world.single(TimelineC).schoolTimeInfo;
            // The lit period runs over midnight, hence the or: late seconds from LIGHTOPEN on and
            // early ones before LIGHTCLOSE both choose 1. The tiny duration makes the change
            // practically immediate.
            AnimationManage.playAllLightAnimation(sec >= LIGHTOPEN || sec < LIGHTCLOSE ? 1 : 2, 0.01);
            // Ends after 12 rounds in a row without a load, roughly half a second. A load that
            // starts in between sets the count back, which covers files requested only once others
            // have arrived.
            for (let quiet = 0; quiet < 12; quiet++) {
                if (loading > 0) quiet = 0;
                render();
                await new Promise((done) => setTimeout(done, 40));
            }
        },
    };
    // Published last, so whoever finds window.school gets a school that is fully started.
    window.school = page;
};

/** Opens the prepared school, at 06:36 on the first day of its second term. */
export const openSchoolPage = async (width = 390, height = 844): Promise<Game> => {
    const game = await openPackages(width, height);
    // Waits for the promise of setUp, so an error in the page also rejects here. The caller has to
    // close the returned game.
    await game.page.evaluate(setUp);
    return game;
};
