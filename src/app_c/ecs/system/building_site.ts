import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { WaitStateFlag } from 'app_b/constant/school_con';
import { PreExtModelShowCmdC } from 'app_b/ecs/component/scene_fun_c';
import { ModelObjC } from 'app_b/ecs/component/scene_show_c';
import { UnlockAreaRoomControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { getRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { AnimationManage } from 'app_b/scene/manage/preformed_animation_manage';
import { RecruitNpcManage } from 'app_b/scene/manage/recruit_npc_manage';
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { getUnlockAreaRoomEffectInfo, unlockAreaRoom } from 'app_b/utils/school_decoration_tool';
import { NodeLib, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { Entity, type World } from 'zu_utils/util/ecs';
import { setTimer } from 'zu_utils/util/task_mgr';

type Site = NonNullable<NonNullable<UnlockAreaRoomControlCmdC['info']>['data']>;

const { eff_building01, eff_leveup, eff_tips01 } = EFFECT_MODELNAME;
const BUILDING_TIME_MS = 3000;

let sites = 0;

/** Shows the construction of a room that was paid for, then reports it as built. */
export function openSite(world: World, site: Site) {
    const { realPreUname, rayId, hammerPos } = site;
    const control = world.single(UnlockAreaRoomControlCmdC);
    MixGuiManage.recycleMixGui(`${realPreUname}lock`, 'building_name');
    if (rayId) ParticleModelManage.recoveryPoolEndModel(eff_tips01, rayId);
    const [x, y, z] = hammerPos;
    const scaffold = ParticleModelManage.recoveryPoolUsedModel(eff_building01, undefined, [x, y + 1, z + 2]);
    sites++;
    MusicManage.showBuildSound();
    const finish = () => {
        if (--sites === 0) MusicManage.stopBuildSound();
        control.recFlag = scaffold?.recFlag;
        control.setInfo(WaitStateFlag.success, site);
    };
    // A timer in real time: building goes on while the school's clock is paused.
    setTimer(finish, undefined, BUILDING_TIME_MS, 1);
}

/** Opens a finished room: removes the scaffold, opens the door, and adds signs to the rooms that can be built next. */
export function openRoom(world: World, { effPid, realPreUname, playAnimationUname }: Site) {
    const lib = world.single(NodeLib);
    const { recFlag } = world.single(UnlockAreaRoomControlCmdC);
    if (recFlag) ParticleModelManage.recoveryPoolEndModel(eff_building01, recFlag);
    // The celebration of a room shows the names of the next plots, even of one on which a room is being built.
    MixGuiManage.recycleMixGui(`${realPreUname}lock`, 'building_name');
    const { pos, scl } = getUnlockAreaRoomEffectInfo(lib, world.single(SceneNodeTree), effPid, realPreUname);
    const plan = getRoomPlanCfg(realPreUname, true);
    const next = plan ? [...unlockAreaRoom(realPreUname, plan, lib).tips.values()].filter((lock) => lock) : [];
    const celebrated = () => {
        if (shine) ParticleModelManage.recoveryPoolEndModel(eff_leveup, shine.recFlag);
        const models = world.single(PreferbModelLibs);
        AnimationManage.palyEffectModelByPreUnameList(models, next);
        for (const lock of next) MixGuiManage.showRoomPlanText(lock);
        if (playAnimationUname) {
            world.single(PreExtModelShowCmdC).uname = playAnimationUname;
            AnimationManage.unlockSuccessPlayPreAnim(world.fetchData(Entity, ModelObjC), playAnimationUname);
        }
        ParticleModelManage.initLoad(models);
        RecruitNpcManage.unlockLoadTips(models.recyclePool as RecyclePool, realPreUname);
    };
    const shine = ParticleModelManage.recoveryPoolUsedModel(eff_leveup, undefined, pos, scl, undefined, celebrated);
    if (!shine) celebrated();
    MusicManage.playSound(MUSICPATH.BUILD);
}
