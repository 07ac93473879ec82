/*
 * Offers console commands that try out scenes, the camera, models, effects and GUI signs of the
 * running school. installSights copies the table to the global object property by property,
 * including its getter. `testScene` and `recycle` keep the values that SchoolScene had when this
 * module was evaluated, whereas the commands written as functions look up their scene or world on
 * each call. Modules of the user interface are fetched through reach, and a command does nothing
 * if its module isn't there.
 */
import { save_con } from 'app_a/cmd/data_con';
import { SchoolScene } from 'app_b/constant/scene_data';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { ModelObjC } from 'app_b/ecs/component/scene_show_c';
import { RewardStateC } from 'app_b/scene/component/reward_c';
import { EffectScene, getScreenPoint } from 'app_b/scene/manage/effect_scene';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { AnimationManage } from 'app_b/scene/manage/preformed_animation_manage';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { StageRewardModelManage } from 'app_b/scene/manage/stage_reward_manage';
import { putFigure, putPiece } from 'app_b/utils/dev_pieces';
import { getMainScene } from 'app_b/utils/scene_tool';
import { followTarget, moveToSecondPre, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { SceneManagerData } from 'zu_babylon/scene';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { NodeLib, PreferbEntytyIndex, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { type Class, Entity } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

/**
 * Adds this module to the paths that reach knows, so that installHooks can call installSights with
 * type checking. It exists for the compiler alone and causes no import at run time.
 */
declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_b/utils/dev_sights': typeof import('app_b/utils/dev_sights');
    }
}

/**
 * Used both to show and to remove the item, so `findItem(false)` addresses the same model that
 * `findItem()` has placed.
 */
const LOST = EFFECT_MODELNAME.GAME_HANDLE;
/**
 * `as const` makes this a tuple of two numbers. As a plain number[] it couldn't be spread into the
 * leading parameters of closeCardAnim.
 */
const PURSE = [1000, 83] as const;

/**
 * Describes just the part of the global INSPECTOR that is called here. The global is cast to it,
 * so the compiler can't notice a difference from the loaded script.
 */
interface Inspector {
    Show(scene: unknown, options: object): void;
}

/** Shows the 3D engine's inspector. It isn't bundled: load it into the page first. */
function inspect(scene?: SceneStruct) {
    // Comes before the check, so `canvas` becomes a global even if the inspector isn't loaded or
    // there is no scene.
    Object.assign(globalThis, { canvas: SceneManagerData.canvas });
    // Read anew on each call, so the inspector's script may be loaded after the commands were
    // installed.
    const { INSPECTOR } = globalThis as { INSPECTOR?: { Inspector: Inspector } };
    // With the inspector loaded but no scene, the command ends without a message.
    if (!INSPECTOR) console.warn('the inspector of the 3D engine isn’t loaded');
    else if (scene) INSPECTOR.Inspector.Show(scene.impl, { embedMode: true });
}

/** Commands for the browser's console that test what the game displays. */
const sights = {
    // ---- scenes and camera
    testScene: SchoolScene.sceneStruct,
    recycle: SchoolScene.recycle,
    // A getter, so typing `effScene` in the console gives the scene that is active at that moment,
    // without a call.
    get effScene() {
        return EffectScene.active();
    },
    debugMianScene: () => inspect(SchoolScene.sceneStruct),
    debugEffScene: () => inspect(EffectScene.active()),
    findS: () =>
        console.log(
            ...[SceneNodeTree, PreferbEntytyIndex, PreferbModelLibs, NodeLib].map((Single: Class) =>
                save_con.world.single(Single),
            ),
            save_con.world.fetchData(Entity, NpcTypeC),
        ),
    f: followTarget,
    // Ignores arguments typed in the console, so moveToSecondPre runs with its own defaults.
    m: () => moveToSecondPre(),
    r: () => roomGuide(),
    /** Logs the position in the school that is seen at a position of the GUI. */
    getMainPos: (x: number, y: number) =>
        console.log('get mainSecne pos', getScreenPoint(x, y, 'indexCamera', getMainScene())),

    // ---- models that are placed in the school to inspect them
    piece: putPiece,
    figure: putFigure,

    // ---- effects, animations and signs
    goldFloat: () => ParticleModelManage.goldFloat(),
    goldBlast: () => EffectSceneModelManage.goldBlast(),
    showCardPos: () => EffectSceneModelManage.closeCardAnim(...PURSE, 'CardModel1'),
    // Passes the world's current table of ModelObjC, so the animation is tried on the models of
    // the open school.
    qqqq: () =>
        AnimationManage.accordingSchoolStatePlayPreAnim('enter_school', save_con.world.fetchData(Entity, ModelObjC)),
    findItem(show = true) {
        if (show) StageRewardModelManage.showItem(LOST, [22, 0, 15]);
        else StageRewardModelManage.removeModel(LOST);
    },
    testStopClass() {
        const props = { width: 200, height: 200, text: '测试', color: '#FFFFFF', image: 'bg_bake' };
        MixGuiManage.createMixGui('stop_class', [0, 3, 0], props, 'stop_class', 8);
    },
    stopClassMixGui: () => reach('app_c/ecs/system/stopclass_show_sys')?.tryOutSign(),

    // ---- buttons at the right edge, the knowledge counter, notes of payments
    rewardTask() {
        // Writes into the existing component instead of replacing it, so its other fields and
        // references to it stay valid.
        Object.assign(save_con.world.single(RewardStateC), { timer: 10, state: false });
        RightBtnManage.createBtn('rewardTask', undefined, '00:00:00');
        RightBtnManage.timeFlag = true;
    },
    rewardMoney: () => RightBtnManage.createBtn('skipNight', 'tb_tiaoguoyewan', undefined, true),
    rewardnight: () => RightBtnManage.createBtn('sendMoney', 'tb_jinqianbuff', undefined, true),
    showroll: () => reach('app_c/student_info/knowledge/knowledge')?.showroll(),
    testMsg: () => reach('app_c/gold/gold_tips_manage')?.testMsg(),
};

export function installSights() {
    // Copying descriptors keeps `effScene` a getter. Object.assign would read it once and store
    // that scene for good. The properties of an object literal are configurable, so a second call
    // redefines them without an error.
    Object.defineProperties(globalThis, Object.getOwnPropertyDescriptors(sights));
}
