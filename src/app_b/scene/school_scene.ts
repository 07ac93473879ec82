import { Color3 } from '@babylonjs/core/Maths/math.color';
import { whenDownloadsSettle } from 'app_a/util/setup/preload';
import { closeLoading, failLoading, loadWithRetries } from 'app_a/widget/loading/client/loading';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { SchoolScene } from 'app_b/constant/scene_data';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { SceneNameGroup } from 'app_b/constant/scene_data_show_con';
import { LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EffectScene } from 'app_b/scene/manage/effect_scene';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { ParticleModelManage, RecoveryPool } from 'app_b/scene/manage/particle_model_manage';
import { AnimationManage } from 'app_b/scene/manage/preformed_animation_manage';
import { NpcShadowModel } from 'app_b/scene/optimize/optimize_npc_shadow';
import { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { boundingBoxInit, initMixGuiBabylon, sceneInstanceControl } from 'app_b/scene/optimize_init';
import { precomputePaths, startSchool } from 'app_b/scene/start_school';
import { SceneMap } from 'app_b/scene/world_init';
import { createCamera, loadMainScene } from 'app_b/utils/scene_load_tool';
import { ProjectCustomTool, transEvent } from 'app_b/utils/scene_tool';
import type { ModelObj } from 'zu_babylon/model_obj';
import { SceneManager, SceneManagerData } from 'zu_babylon/scene';
import type { Scene3DEventInfo, SceneStruct } from 'zu_babylon/scene_struct';
import { CameraTool } from 'zu_babylon/scene_tool';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { SceneUtilShow } from 'zu_common/scene_show/scene_show_util';
import { getRoot, popNew } from 'zu_gui/main';
import { waitForImages } from 'zu_gui/res/res_mgr';
import { ZUSYS } from 'zu_sys/index';
import { startProgress } from 'zu_sys/load/start_progress';
import { restartOrRetry } from 'zu_sys/setup/restart';
import { RES_FILE } from 'zu_utils/res/res_load';
import { ResTab } from 'zu_utils/res/res_mgr';
import type { World } from 'zu_utils/util/ecs';
import { reportFailure } from 'zu_utils/util/failure';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { reach } from 'zu_utils/util/reach';
import { set } from 'zu_utils/util/task_mgr';

const MODULE = 'app_b/scene/school_scene';
const GRID = 'res_3d/griddata_new.json';
const AMBIENT = 0.522;
/** Half the height of a new player's first view, in units of the scene. */
const FIRST_SIZE = 17;
const WELCOME_DELAY_MS = 1000;
/** Maximum wait for images and materials, and then for stalled downloads, before the school is shown without them. */
const STALL_TIMEOUT_MS = 5000;

function createScene(): SceneStruct {
    const scene = SceneManager.createScene(SceneNameGroup.mainSceneName);
    scene.impl.ambientColor = new Color3(AMBIENT, AMBIENT, AMBIENT);
    scene.impl.fogEnabled = false;
    scene.registerBeforeRenderCall(fitToCanvas);
    scene.addClickListen((info) =>
        Interaction.handleClick({ ...info, e: { event: info.e } } as Scene3DEventInfo<never>),
    );
    ProjectCustomTool.formatEvent(scene);
    SchoolScene.sceneStruct = scene;
    return scene;
}

/** Adapts the camera to the canvas, which may have been resized since the last frame. */
function fitToCanvas({ camera }: SceneStruct) {
    const { width, height } = SceneManagerData.canvas;
    if (camera?.orthoTop) CameraTool.changeCameraOrth(camera, camera.orthoTop, width, height);
}

/** Adds listeners for the player's input. Ignores presses and moves on elements that don't pass them to the scene. */
function routeInput() {
    const root = getRoot();
    root.addMultiPointerListener((event) => Interaction.multiPointer(event));
    root.addMoveListener((event) => event.isSendNextLayer && Interaction.handleMove(transEvent(event)));
    root.addUpListener(() => Interaction.handleUp());
    root.addDownListener((event) => event.isSendNextLayer && Interaction.handleDown(transEvent(event)));
    if (ZUSYS.Env.get('platform_type') !== 'minigame') document.body.onwheel = (event) => Interaction.mouseWheel(event);
}

/** Loads the grid. Its file contains the attributes of each cell as an index into `cellKeys`. */
async function loadGrid() {
    const tab = new ResTab();
    const file = await loadWithRetries(() => tab.load(RES_FILE, GRID));
    const { cellKeys, ...grid } = JSON.parse(ZUSYS.UTF8.utf8Decode(file.link));
    for (const cell of grid.cells) cell[3] = cellKeys[cell[3]];
    HexUtil.createGridFormatByJson(grid);
    tab.clear();
}

function makePool(scene: SceneStruct) {
    const pool = new RecyclePool(scene);
    // Loads the marker of the guides in advance, since the device may be offline when a guide shows it.
    pool.renderModelManage.prepare(EFFECT_MODELNAME.eff_begin02);
    SchoolScene.recycle = pool;
    PreferbModelLibs.getRecyclePool = () => pool;
    RecoveryPool.getRecyclePool = () => pool;
    MixGuiManage.creatPool(pool);
}

const show = (light: ModelObj) => (world: World) => {
    SceneUtilShow.init(world);
    ParticleModelManage.init();
    AnimationManage.init(light);
};

/**
 * Creates a new scene for each attempt to open the school. Disposing the old one also removes its models, listeners and
 * lights.
 */
function prepareScene(): SceneStruct {
    if (SchoolScene.sceneStruct) SceneManager.disposeScene(SceneNameGroup.mainSceneName);
    else routeInput();
    const scene = createScene();
    boundingBoxInit();
    Interaction.init();
    createCamera();
    initMixGuiBabylon();
    sceneInstanceControl();
    return scene;
}

async function build(): Promise<World> {
    const scene = prepareScene();
    const [light] = await Promise.all([loadMainScene(), NpcShadowModel.Init(scene), loadGrid()]);
    makePool(scene);
    // The school isn't rendered until `drawFirstFrames` makes its scene the main scene.
    return startSchool({ show: show(light) });
}

const isNew = (world: World) => {
    const { isNewbie, step } = world.single(NewBieStepStorC);
    return isNewbie && step === 0;
};

/** Sets a new player's first view, from which `welcome` zooms in. */
function setFirstView() {
    const { width, height } = SceneManagerData.canvas;
    CameraTool.changeCameraOrth(SchoolScene.camera!, FIRST_SIZE, width, height);
}

function welcome() {
    Interaction.appointCamerScaleInfo();
    setTimeout(
        () => reach('app_c/newbie/client/dialogues_sys/dialogues_util')?.startDialog(TidGroup.School),
        WELCOME_DELAY_MS,
    );
}

/**
 * Draws the glyphs of the first dialogues behind the loading screen, since new players see a lot of text in a short
 * time.
 */
function preloadGlyphs() {
    popNew('app_c-newbie-client-dialogue_box-dialogue_box', { mood: 'kaixin', content: '' });
    const talks = reach('app_c/newbie/client/dialogues_sys/dialogues_util');
    return talks && new Promise<void>((done) => talks.loadWrod(done));
}

const nextFrame = () => new Promise<void>((done) => getGlobal().setAfter(done));

/** Opens the main screen. With 'force', the phone's back key can't close it. */
const openHud = () => popNew('app_c-main-client-main', undefined, undefined, undefined, undefined, 'force');

/** Number of models in the school that aren't loaded yet. */
const countMissingModels = () =>
    [...SchoolScene.recycle!.optModel.modelMap.values()].filter(({ model }) => !model.isLoaded).length;

/** Draws the first frames behind the loading screen: they take long, and much is still missing in them. */
async function drawFirstFrames(world: World) {
    if (isNew(world)) setFirstView();
    openHud();
    TestScene.active();
    await nextFrame();
    startProgress.report('opening', 0.7);
    const ready = Promise.all([waitForImages(), SchoolScene.sceneStruct!.impl.whenReadyAsync()]);
    const isGuided = world.single(NewBieStepStorC).isNewbie;
    await Promise.all([
        Promise.race([ready, new Promise((done) => setTimeout(done, STALL_TIMEOUT_MS))]),
        isGuided ? preloadGlyphs() : undefined,
    ]);
    // A large school needs more files than a new one, and they may not be cached.
    await whenDownloadsSettle(STALL_TIMEOUT_MS, countMissingModels);
    await nextFrame();
}

function startPlay(world: World) {
    // Created now, so that the first reward doesn't have to wait for its scene.
    EffectScene.init();
    SceneMap.foreStart();
    if (isNew(world)) welcome();
    world.single(LoginMainEndCmdC).state = true;
    // Runs between frames, so that it causes no delay.
    precomputePaths(world, (work) => set(work));
}

/** Entry point of the school, used when the game starts. */
export const TestScene = {
    /** Opens the school as the player has left it. */
    async init(): Promise<void> {
        try {
            const world = await build();
            startProgress.report('opening', 0.4);
            await drawFirstFrames(world);
            closeLoading(() => startPlay(world));
        } catch (error) {
            reportFailure(MODULE, error);
            failLoading('学校没能打开。学校的记录还在，请再试一次。', () => restartOrRetry(TestScene.init));
        }
    },

    pause() {
        SchoolScene.sceneStruct?.pause();
    },

    active() {
        const scene = SchoolScene.sceneStruct!;
        scene.active();
        SceneManager.setMainScene(scene);
    },
};
