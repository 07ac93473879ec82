import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { notifyMsg } from 'app_a/util/notice';
import { popNew, popTip } from 'app_a/util/open';
import { find_model, SUCCESS_ENERGY, SUCCESS_GOLD } from 'app_b/cfg/findItem/find_item.struct';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { NpcType } from 'app_b/constant/npc_con';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import type { MeshPickEventName } from 'app_b/constant/school_con';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { stuParReg } from 'app_b/ecs/component/scene_show_c';
import { FlyersEventCmdC, FlyersGiftCmdC, MarketGetCmdC } from 'app_b/ecs/component/school_cmd_c';
import { NpcInteractPickCmdC } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC, FlyersC, MarketMoneyC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { guideNow } from 'app_b/utils/guide_tool';
import { hasPlaceForStudent } from 'app_b/utils/npc_fun_tool';
import { getParticleModelParentName } from 'app_b/utils/scene_tool';
import {
    byNamegetTransform,
    createMixTip,
    followTarget,
    judgeGuideType,
    removeRoomGuide,
    showUnlockPage,
} from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { ZUSYS } from 'zu_sys/index';
import { Entity } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';
import { DialogBoxManage } from './dialog_box_manage';
import { Interaction } from './interaction_manage';
import { ParticleModelManage } from './particle_model_manage';
import { StageRewardModelManage } from './stage_reward_manage';

const MODULE = 'app_b/scene/manage/mesh_pick_manage';

const PARENT = /school01\$p_mod_teacher0[23]\d{1,10}$/;
const STUDENT = /\w_student/;
const LOCK = /\wlock/;
const SPONSOR = 'mod_secretary';

const CONVERSATION = 'app_c-stage_reward-client-conversation-conversation';
const RESULT = 'app_c-stage_reward-client-result-result';

const guide = () => save_con.world.single(NewBieStepStorC);
const freeDataOf = (eid: number) => save_con.world.fetchData(Entity, NpcFreeDataC).get(eid);
const placeOf = (mesh: AbstractMesh) => mesh.getAbsolutePosition().asArray();
const guides = () => reach('app_c/newbie/client/dialogues_sys/dialogues_util');

/** Returns the number of a student's portrait, which is part of the name. */
const portraitOf = (uname: string) => uname.slice(22, 24);

// ---- parents take flyers

const GUIDED_PARENT = 'school01$p_mod_teacher0210000000';
const FOLLOWED_FLYER = { delay: 1000, kind: 3 };

/** Hands a flyer to a parent. Returns whether the parent has taken it. */
function giveFlyer(uname: string): boolean {
    const eid = byNamegetRealEid(uname);
    const freeData = eid === null ? undefined : freeDataOf(eid);
    const record = guide();
    if (eid === null || !freeData || freeData.getFreeData('flyers') !== '0' || record.clickFlyAd) return false;
    const isGuided = uname === GUIDED_PARENT && record.clickParent;
    // The guide needs one flyer, so the player gets it as a gift.
    if (isGuided && save_con.world.single(FlyersC).totalNum <= 0) save_con.world.single(FlyersGiftCmdC).count = 1;
    if (save_con.world.single(FlyersC).totalNum <= 0) {
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('传单数量不够');
        return false;
    }
    const { npcNum } = save_con.world.single(NpcStoreC);
    if (!isGuided && !hasPlaceForStudent(npcNum, save_con.world.single(DecorationStoreC).getUnlockList())) {
        popTip('app_a-widget-tips-tips', { text: '教室都坐满啦，新同学只能先回家！' });
    }
    createMixTip('dynamicText', { eid: uname, node: byNamegetTransform(uname)! }, '', 'flyers', 3);
    freeData.setFreeData('flyers', '1');
    save_con.world.single(FlyersEventCmdC).notifyEvent(1, eid);
    if (isGuided) {
        notifyMsg('clickBubble', 'clear');
        record.clickParent = false;
        record.step++;
        setTimeout(() => guides()?.startDialog(TidGroup.flyAd4, FOLLOWED_FLYER.kind), FOLLOWED_FLYER.delay);
    }
    return true;
}

// ---- what students say in the first guide

const DOUBLE_TAP_MS = 200;
let isTapLocked = false;

const say = (uname: string, desc: string, then: () => void) =>
    popNew(CONVERSATION, { desc, imgIndex: portraitOf(uname) }, then);
const showPiece = (nodeName: string) =>
    Interaction.areaRoomHit('school01$cla01', nodeName, `school01$cla01$${nodeName}`);

function showCanteenPlot() {
    const node = byNamegetTransform('school01$can01lock');
    if (node) Interaction.cameraMoveToTarget({ x: node.position.x - 6, z: node.position.z - 15 }, false);
    guides()?.startDialog(TidGroup.ForgetBuildCan);
}

/** Reactions to a tap on the second guided student, by step of the guide. */
const SECOND_STUDENT: Record<number, (uname: string) => void> = {
    10() {
        showPiece('cla01_desk02');
        guide().cannotClickUpFlica = false;
    },
    14: (uname) => say(uname, '好饿呀~怎么还没有建造食堂！在这样要去投诉了！', showCanteenPlot),
    18: (uname) =>
        say(uname, '饭桌呢？饭桌呢？…饭桌呢？', () => {
            Interaction.areaRoomHit('school01$can01');
            followTarget(null);
        }),
};

const GUIDED_STUDENTS: Record<string, (uname: string) => void> = {
    school01$p_mod_student011: (uname) =>
        say(uname, '我们不是仙人掌！能不能给我们配一个[饮水机]？', () => showPiece('cla01_waterdis')),
    school01$p_mod_student022: (uname) => SECOND_STUDENT[guide().step]?.(uname),
};

function answerGuidedStudent(uname: string) {
    if (isTapLocked) return;
    isTapLocked = true;
    setTimeout(() => {
        isTapLocked = false;
    }, DOUBLE_TAP_MS);
    if (!GUIDED_STUDENTS[uname]) return;
    notifyMsg('clickBubble', 'clear');
    GUIDED_STUDENTS[uname](uname);
}

/** Shows what the student lacks, and leads the player to where it can be built. */
function answerStudent(uname: string) {
    const eid = byNamegetRealEid(uname);
    const freeData = eid === null ? undefined : freeDataOf(eid);
    if (eid === null || !freeData) return;
    const own = freeData.getAllFreeData();
    const wish = judgeGuideType(own, freeData.getBehaviorData('checkBefore'));
    if (wish) showUnlockPage(wish, own, portraitOf(uname));
    save_con.world.single(RecoveryPreModelCmdC).setClear(eid);
}

const staffFor = (room: string) => {
    if (room.includes('fin')) return NpcType.fin;
    return room.includes('can') ? NpcType.che : NpcType.tea;
};

// ---- locked rooms

const CANTEEN_LOCK = 'school01$can01lock';
const LIBRARY_LOCK = 'school01$lib01lock';

/** Whether the player may buy the room now. During a guide, only the room that the guide is about. */
function mayUnlock(lock: string): boolean {
    const { cannotClickBuildLand, libraryStep } = guide();
    const leader = guideNow(guide());
    if (leader === 'first') return lock === CANTEEN_LOCK && !cannotClickBuildLand;
    if (lock === LIBRARY_LOCK && libraryStep > 1) return false;
    return leader === 'library' ? lock === LIBRARY_LOCK : !leader;
}

function offerRoom(lock: string, pos: number[], rayId?: number) {
    if (!mayUnlock(lock)) return;
    const record = guide();
    const isFirst = record.isNewbie && lock === CANTEEN_LOCK;
    if (isFirst) {
        removeRoomGuide();
        record.cannotClickBuildLand = true;
    }
    const newbieTip = isFirst || (record.libraryStep === 1 && lock === LIBRARY_LOCK);
    popNew('app_c-decoration-client-unlock_areaRoom-unlock_areaRoom', { areaPrefix: lock, pos, rayId, newbieTip });
}

// ---- what a student has lost

const LOST_PLACE = '$eventPoint$';
const SEARCHING = 3;

function findLostItem(modelName = '') {
    const record = guide();
    const item = [...(getMap(find_model)?.values() ?? [])].reverse().find((row) => row.modelName === modelName);
    StageRewardModelManage.removeModel(modelName);
    if (record.poupedQues === SEARCHING) {
        record.poupedQues++;
        record.step++;
        pauseFrameTime(false);
    }
    popNew(RESULT, {
        type: RewardType.FIND,
        isRight: true,
        money: SUCCESS_GOLD,
        stars: SUCCESS_ENERGY,
        picName: item?.psdName,
        name: item?.name,
    });
}

/** Handlers for taps on the meshes of effects, by event. */
type PickHandler = Record<(typeof MeshPickEventName)[keyof typeof MeshPickEventName], (mesh: AbstractMesh) => void>;

/** Handles taps on characters and objects in the school. */
export const MeshPickManage = {
    matchingMesh(mesh: AbstractMesh): void {
        if (stuParReg.test(mesh.name) && !giveFlyer(getParticleModelParentName(mesh, PARENT))) return;
        if (mesh.name.includes(SPONSOR)) DialogBoxManage.openDialogbox();
        const key = mesh._I_PICK?.pickEventKey;
        if (key) (MeshPickManage as PickHandler)[key as keyof PickHandler](mesh);
    },

    pickStuBubble(mesh: AbstractMesh): void {
        const eid = byNamegetRealEid(getParticleModelParentName(mesh, STUDENT));
        if (eid === null) return;
        save_con.world.single(NpcInteractPickCmdC).pickEid(eid);
        const { npcId, type, taskId, pos } = save_con.world.single(RewardC).getReward();
        // After its task has ended, the student can show another bubble, such as a book.
        if (npcId !== eid || save_con.world.single(RewardStateC).state) return;
        if (type === RewardType.SLEEP) popNew(RESULT, { type, isRight: true });
        else popNew('app_c-stage_reward-client-question-question', { type, taskId, pos });
    },

    pickShoMoney(mesh: AbstractMesh): void {
        const takings = save_con.world.single(MarketMoneyC).colletMoney;
        save_con.world.single(MarketGetCmdC).getMoney();
        createMixTip('dynamicText', placeOf(mesh), `+${takings}`, 'qian_hei', 3);
        ParticleModelManage.recoveryPoolEndModel(EFFECT_MODELNAME.eff_money01, mesh._I_PICK?.rdIndex ?? 0);
        ParticleModelManage.goldCollect();
    },

    pickUnlockArea(mesh: AbstractMesh): void {
        offerRoom(getParticleModelParentName(mesh, LOCK), placeOf(mesh), mesh._I_PICK?.rdIndex);
    },

    /** Triggers the target of a guide: a parent, a student, a locked room, a lost item or an unlocked room. */
    pickAwaited(uname: string): void {
        if (uname === GUIDED_PARENT) giveFlyer(uname);
        else if (STUDENT.test(uname)) answerGuidedStudent(uname);
        else if (LOCK.test(uname)) offerRoom(uname, []);
        else if (uname.includes(LOST_PLACE))
            findLostItem(getMap(find_model, save_con.world.single(RewardC).getReward().taskId ?? 0)?.modelName);
        else Interaction.areaRoomHit(uname);
    },

    pickRecruitTips(mesh: AbstractMesh): void {
        const uname = getParticleModelParentName(mesh, STUDENT);
        const { isNewbie } = guide();
        if (uname.includes('student')) {
            if (isNewbie) answerGuidedStudent(uname);
            else answerStudent(uname);
        } else if (!isNewbie) {
            popNew('app_c-recruit-client-recruit_details-recruit_details', { npcType: staffFor(uname) });
        }
    },

    pickFindItem(mesh: AbstractMesh): void {
        if (guide().poupedQues === 1) {
            popNew('app_a-widget-tips-tips', { text: '小朋友，试试点击右边的校长按钮吧' });
            return;
        }
        findLostItem(mesh._I_PICK?.modelName);
    },
};
