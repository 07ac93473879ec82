import { ClientDate } from 'app_a/util/client_date';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { isSameDay } from 'app_a/util/tool';
import { NpcType } from 'app_b/constant/npc_con';
import { SchoolScene } from 'app_b/constant/scene_data';
import { LIGHTCLOSE, LIGHTOPEN } from 'app_b/constant/school_con';
import { LibraryBooksStorC } from 'app_b/ecs/component/class_store_c';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { SceneShadowControlCmdC } from 'app_b/ecs/component/scene_show_c';
import { RefreshLuckDrawCmd } from 'app_b/ecs/component/school_cmd_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import {
    DecorationStoreC,
    LuckDrawInfoSingle,
    MarketMoneyC,
    NewBieStepStorC,
} from 'app_b/ecs/component/school_store_c';
import type { NpcLogicSys } from 'app_b/ecs/system/npc_fun_sys';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { MusicManage } from 'app_b/scene/manage/music_manage';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { guideNow } from 'app_b/utils/guide_tool';
import { getMainScene } from 'app_b/utils/scene_tool';
import { moveToSecondOrgPre } from 'app_b/utils/school_scene_show_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { lightOf } from 'zu_babylon/look/light';
import { PauseSingle } from 'zu_common/scene/single/global';
import { Entity, type World } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const MILLISECONDS = 1000;
const FIRST_HIRE = 4;
const APPOINTS_FOR_EXAM = 7;

const resume = () => reach('app_c/newbie/client/dialogues_sys/recovery_newbie');

/** Prepares music, labels, light and guides at the start of the game. */
export function openSchool(world: World) {
    renewDraws(world);
    MusicManage.init();
    MixGuiManage.init();
    showAgain(world);
    if (world.single(MarketMoneyC).colletMoney) ParticleModelManage.goldFloat();
    setUpLight(world);
    if (guideNow(world.single(NewBieStepStorC))) Interaction.appointCamerScaleInfo();
    continueCurrentGuide(world);
    reach('app_c/newbie/client/dialogues_sys/keeper')?.keepGuides();
}

/** Shows the subject of a running lesson, and marks the parents that the replay has created. */
export function showAgain(world: World) {
    const people = world.fetchSys('npcLogicSys') as NpcLogicSys;
    for (const [eid, { ftype }] of world.fetchData(Entity, NpcTypeC).iter()) people.greet(eid, ftype);
    // The cooks begin to prepare lunch during the first lesson.
    const isLesson = ['have_class', 'cook_meal'].includes(world.single(GlobalSchoolState).get() ?? '');
    if (isLesson && !world.single(NewBieStepStorC).isNewbie) popNew('app_c-time_tips-sub_tips-sub_tips');
}

/** Continues the current guide, usually at the step at which it stopped. */
export function continueCurrentGuide(world: World) {
    const guide = world.single(NewBieStepStorC);
    const hires = guide.isNewbie ? guide.step >= FIRST_HIRE : guide.middleEaxmStep === APPOINTS_FOR_EXAM;
    if (hires && hasIdleTeacher(world)) askForPost(guide);
    else resumeGuides(world, guide);
}

/** Turns the lamps off if the game is opened by day, and sets the shadows. */
function setUpLight(world: World) {
    const { sec } = world.single(TimelineC).schoolTimeInfo;
    if (sec >= LIGHTCLOSE && sec < LIGHTOPEN) SchoolScene.recycle?.allLightMask();
    followShadows(world);
}

/** Turns shadows on or off, according to the time of day. */
export function followShadows(world: World) {
    lightOf(getMainScene().impl)!.hasShadows = world.single(SceneShadowControlCmdC).getShadow();
}

/** Renews the daily draws if they were last renewed on another day. */
export function renewDraws(world: World) {
    const { last_day } = world.single(LuckDrawInfoSingle).info;
    if (!isSameDay(last_day, ClientDate.now(), MILLISECONDS)) world.single(RefreshLuckDrawCmd).refresh();
}

export function hasIdleTeacher(world: World): boolean {
    const people = world.fetchData(Entity, NpcFreeDataC);
    for (const [eid, { ftype }] of world.fetchData(Entity, NpcTypeC).iter()) {
        if (ftype === NpcType.tea && !people.get(eid)?.getFreeData('subject')) return true;
    }
    return false;
}

/** Points at the appointment button again, because a teacher has no post. */
function askForPost(guide: NewBieStepStorC) {
    moveToSecondOrgPre('school01$off01');
    pauseFrameTime(true);
    notifyMsg('showTips', 'toApoTea');
    guide.cannotClickGetNpc = false;
}

function resumeGuides(world: World, guide: NewBieStepStorC) {
    const { sec, day } = world.single(TimelineC).schoolTimeInfo;
    const creation = world.single(NpcCreateCmdC);
    const unlocked = world.single(DecorationStoreC).getUnlockList();
    const books = world.single(LibraryBooksStorC);
    resume()?.recoveryNewbie(guide, creation, sec, day, unlocked);
    resume()?.recoveryMiddleEaxmNewbie(guide);
    resume()?.recoveryLibraryNewbie(guide, books, sec, day, world.single(PauseSingle), creation, unlocked);
}
