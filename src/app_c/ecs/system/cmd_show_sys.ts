import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { isRegularFlag } from 'app_b/cfg/basics/basics.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { BookStateFlag, WaitStateFlag } from 'app_b/constant/school_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { SceneShadowControlCmdC } from 'app_b/ecs/component/scene_show_c';
import {
    LoginMainEndCmdC,
    NoviceShowCmdC,
    SpecialUnlockBookControlCmdC,
    UnlockAreaRoomControlCmdC,
    UnlockBookControlCmdC,
} from 'app_b/ecs/component/school_fun_c';
import {
    AppointState,
    AppointStateFlag,
    FacilitiesStateFlag,
    FacilitiesUnlockState,
    FlyersShowC,
    LuckDrawStautaSingle,
    RecruitNpcState,
    RecruitNpcStateFlag,
    RedPointState,
    TaskReceivState,
    TaskReceivStateFlag,
} from 'app_b/ecs/component/school_show_c';
import { DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { SpecialNpcC } from 'app_b/scene/component/npc_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { RecruitNpcManage } from 'app_b/scene/manage/recruit_npc_manage';
import { TemporaryModelManage } from 'app_b/scene/manage/temporary_clone_manage';
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { checkNpcBindClassroom } from 'app_b/utils/npc_fun_tool';
import {
    getDecorationListAttribute,
    getFacilityName,
    getRoomDesignatedGrade,
} from 'app_b/utils/school_decoration_tool';
import { byNamegetTransform, createMixTip, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { byEidgetRealUname, byNamegetRealPre } from 'app_b/utils/school_scene_tool';
import { getHourlySpend, getIncome } from 'app_b/widget/economy/economy_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { REGISTER_KEY } from 'app_b/widget/utils/page_con';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { Register } from 'app_b/widget/utils/page_register';
import { PreferbEntytyDestroyCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type ModifyEvent, type World } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';
import { openRoom, openSite } from './building_site';
import { bookTips, facilityTips, postTips, roomTips, showResult, showTip, staffTips, taskTips } from './cmd_tips';
import { getAreaFacilitiesListCfg } from './logic_util';
import { followShadows, openSchool } from './school_opening';

const MODULE = 'app_c/ecs/system/cmd_show_sys';

const MAIN = 'app_c-main-client-main';
const LOTTERY = 'app_c-luck_draw-client-luck_draw';
const CELEBRATION = 'app_c-recruit-client-show_recruit-show_recruit';
const CANTEEN = 'school01$can01';

const HIRED_FIRST = { step: 4, dialogue: 127000 };
const HIRED_FOR_EXAM = { step: 7, dialogue: 155000 };
const BOOK_DIALOGUE = { group: 165000, kind: 4 };

const SPECIAL_STAFF: Record<number, string> = {
    1010: '添加金牌厨师',
    1020: '添加级部主任',
    1030: '添加政教处主任',
};

interface Main {
    changeRedPoint(task: boolean, staff: boolean, posts: boolean): void;
    noviceFinish(): void;
}

const mainScreen = () => PageManage.getPage(MAIN) as unknown as Main | null;
const startDialog = (group: number, kind?: number) =>
    reach('app_c/newbie/client/dialogues_sys/dialogues_util')?.startDialog(group, kind);
const shine = (node: Parameters<typeof ParticleModelManage.recoveryPoolUsedModel>[1], y = 0) =>
    ParticleModelManage.recoveryPoolUsedModel(EFFECT_MODELNAME.eff_shine, node, [0, y, 0]);

const log = (message: string, ...values: unknown[]) => {
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(message, ...values);
};

/** Shows the results of commands and plays their sounds. */
export class CmdShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    private pool = () => this.world.single(PreferbModelLibs).recyclePool as RecyclePool;

    // ---- building

    @listenModify(UnlockAreaRoomControlCmdC)
    undateRegion() {
        const { state, data } = this.world.single(UnlockAreaRoomControlCmdC).getInfo() ?? {};
        if (state === undefined) return;
        showResult(roomTips, state);
        if (data && state === WaitStateFlag.pending) openSite(this.world, data);
        if (data && state === WaitStateFlag.success) openRoom(this.world, data);
    }

    @listenModify(FacilitiesUnlockState)
    undateDecoration() {
        const { state, data } = this.world.single(FacilitiesUnlockState).info ?? {};
        if (state === undefined) return;
        showResult(facilityTips, state);
        if (!data || state !== FacilitiesStateFlag.success) return;
        const { areaPrefix: room, uname, level = 0, pid } = data;
        const rows = getAreaFacilitiesListCfg(room);
        showTip(getFacilityName(rows, pid) + (level ? '升级成功' : '解锁成功'));
        TemporaryModelManage.destroyTemporaryModel(room, uname);
        const row = getRoomDesignatedGrade(rows, level + 1, pid, room, uname);
        const hourly = [...getDecorationListAttribute(row ? [row] : [])].filter(([name]) => isRegularFlag(name));
        const gain = hourly.reduce((sum, [, value]) => sum + value, 0);
        const instance = byNamegetRealPre(uname);
        if (gain && instance) {
            const { x, z } = SceneUtil.getRealPositionByPre(instance);
            createMixTip('dynamicText', [x, 2.5, z], `+${gain}/小时`, 'zengzhanglv_hei', 3, '#00FF00');
        }
        shine(byNamegetTransform(uname), uname.includes('tv') ? 1.5 : 0);
        // Upgrading a teacher's table removes the mark above it, so the mark is added again.
        this.markEmptyRooms();
        MusicManage.playSound(MUSICPATH.UPGRADE);
    }

    // ---- rewards

    @listenModify(TaskReceivState)
    undateTask() {
        const { state = 0 } = this.world.single(TaskReceivState).info ?? {};
        showResult(taskTips, state);
        const isPaid = state === TaskReceivStateFlag.success || state === TaskReceivStateFlag.complete;
        if (isPaid) EffectSceneModelManage.goldBlast();
    }

    @listenModify(LuckDrawStautaSingle)
    updataPrize() {
        const { state, data } = this.world.single(LuckDrawStautaSingle).info ?? {};
        if (state !== 0) return showTip('抽奖失败');
        PageManage.closePage(LOTTERY, 'closePage');
        log('抽奖完成', data?.info);
        popNew('app_c-luck_draw-client-show_prize-show_prize', { info: data?.info });
    }

    // ---- staff

    @listenModify(RecruitNpcState)
    updataRecruit() {
        const { state = 0, data } = this.world.single(RecruitNpcState).info ?? {};
        showResult(staffTips, state);
        const isHired = state === RecruitNpcStateFlag.success;
        const isDismissed = state === RecruitNpcStateFlag.dismiss;
        if (isDismissed || state === RecruitNpcStateFlag.notMoney) this.markEmptyRooms();
        if (!data || (!isHired && !isDismissed)) return;
        RecruitNpcManage.npcRecruit(isHired, data.beforeRoom, this.pool(), data.num, data.type);
        if (!isHired) return;
        const { image, name, level, pay, type } = data;
        popNew(CELEBRATION, { image, name, level, pay }, () => this.talkOfHire(type));
    }

    /** Marks the rooms without staff, so that the player hires or appoints someone. */
    private markEmptyRooms() {
        RecruitNpcManage.initLoadTips(
            this.pool(),
            this.world.single(NpcStoreC),
            this.world.single(ClassroomBindStoreC),
        );
    }

    /** Continues the guides that wait for a hire. */
    private talkOfHire(type: number) {
        const { isNewbie, step, middleEaxmStep } = this.world.single(NewBieStepStorC);
        if (isNewbie && type === NpcType.che) reach('app_c/newbie/client/dialogues_sys/dialogues_util')?.followCook();
        if (middleEaxmStep === HIRED_FOR_EXAM.step) startDialog(HIRED_FOR_EXAM.dialogue);
        if (isNewbie) startDialog(step === HIRED_FIRST.step ? HIRED_FIRST.dialogue : 1000 * (100 + step));
    }

    @listenModify(AppointState)
    updateClassState() {
        const { state = 0, data } = this.world.single(AppointState).info ?? {};
        const isOff = state === AppointStateFlag.off;
        // Doesn't report a removal while another teacher works in the classroom.
        if (isOff && data && checkNpcBindClassroom(data.classRoom, this.world.single(ClassroomBindStoreC).dirty))
            return;
        showResult(postTips, state);
        const isOn = state === AppointStateFlag.on;
        if (data && (isOn || isOff)) RecruitNpcManage.appointLoadTips(isOn, this.pool(), data.classRoom);
        if (!isOn && state !== AppointStateFlag.master) return;
        findScreen<{ closePage(): void }>('app_c-appoint-client-appoint_list-appoint_list')?.closePage();
    }

    @listenModify(PreferbEntytyDestroyCmdC)
    clearLabels() {
        MixGuiManage.recycleAllOf(this.world.single(PreferbEntytyDestroyCmdC).uname ?? '');
    }

    @listenModify(SpecialNpcC)
    updateSpeciakNpc() {
        const { newData = 0 } = this.world.single(SpecialNpcC);
        if (SPECIAL_STAFF[newData]) log(SPECIAL_STAFF[newData]);
    }

    // ---- books

    @listenModify(UnlockBookControlCmdC)
    updateBook() {
        this.showBook(this.world.single(UnlockBookControlCmdC));
    }

    @listenModify(SpecialUnlockBookControlCmdC)
    updateSpecialBook() {
        const result = this.world.single(SpecialUnlockBookControlCmdC);
        const code = result.getInfo();
        if (code === BookStateFlag.nonExist || code === BookStateFlag.success) this.showBook(result);
    }

    private showBook(result: UnlockBookControlCmdC) {
        const { currentId, currentName: name } = result;
        const code = result.getInfo() ?? 0;
        showResult(bookTips, code);
        if (code !== BookStateFlag.success) return;
        showTip(`成功收集《${name}》`);
        popNew(CELEBRATION, { image: `book_${(currentId ?? 0) % 10000}`, name, isBook: true }, () => {
            const { libraryStep } = this.world.single(NewBieStepStorC);
            if (isUnderWay(libraryStep)) startDialog(BOOK_DIALOGUE.group, BOOK_DIALOGUE.kind);
        });
        notifyMsg('updateUnlockBooks');
        Register.notifyMsg(REGISTER_KEY.close_book_detail);
    }

    // ---- the main screen, and the guides

    @listenModify(LoginMainEndCmdC)
    popNewbieStroy() {
        if (this.world.single(LoginMainEndCmdC).state) openSchool(this.world);
    }

    @listenModify(RedPointState)
    updateRedPoint() {
        const badges = this.world.single(RedPointState).getRedPoint();
        const staff = badges.get('tea') || badges.get('chef') || badges.get('fin');
        mainScreen()?.changeRedPoint(!!badges.get('task'), !!staff, !!badges.get('appo'));
    }

    @listenModify(NoviceShowCmdC)
    showIncome({ field }: ModifyEvent) {
        if (field === 'showIncome') this.tellIncome();
        else this.showWayToCanteen();
    }

    private tellIncome() {
        const queue = reach('app_c/gold/gold_tips_manage')?.GoldTipsManage;
        if (!queue || queue.getArrayLen()) return;
        const economy = this.world.single(EconomyC);
        const { stuSubsidy } = getIncome(economy);
        const wages = getHourlySpend(economy);
        if (stuSubsidy) queue.addInfo(stuSubsidy, '学生补贴');
        if (wages) queue.addInfo(-wages, '员工工资');
        queue.setHeight(264);
        queue.openMsgPage();
    }

    private showWayToCanteen() {
        const isBuilt = this.world.single(DecorationStoreC).getUnlockList().includes(CANTEEN);
        if (this.world.single(NoviceShowCmdC).showUnlock && !isBuilt) roomGuide(`${CANTEEN}lock`);
        findScreen<{ taskUpdate(): void }>('app_c-task-client-task_btn-task_btn')?.taskUpdate();
        mainScreen()?.noviceFinish();
    }

    @listenModify(SceneShadowControlCmdC)
    sceneShadowControl() {
        followShadows(this.world);
    }

    /** Highlights a parent whose child joins the school because of a flyer. */
    @listenModify(FlyersShowC)
    showCreateStuEffect() {
        const uname = byEidgetRealUname(this.world.single(FlyersShowC).id ?? 0);
        if (uname) shine(byNamegetTransform(uname));
    }
}
