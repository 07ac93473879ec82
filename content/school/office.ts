import { getMap } from 'app_a/util/cfg_map';
import { RATE } from 'app_b/cfg/basics/basics.struct';
import { FAIL_ENERGY, SUCCESS_ENERGY } from 'app_b/cfg/findItem/find_item.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { AppointMasterCmdC, AppointNpcCmdC, RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import {
    AdvertCmdC,
    AreaRoomUnlockCmd,
    FacilitiesUnlockCmd,
    FlyersEventCmdC,
    LuckDrawCmdSingle,
    MarketGetCmdC,
    RefreshRecruitCmdC,
    RewardGetCmdC,
    SkillCmdC,
    TaskReceiveCmdC,
    UnlockBookCmd,
} from 'app_b/ecs/component/school_cmd_c';
import { UnlockAreaRoomControlCmdC, UnlockBookControlCmdC } from 'app_b/ecs/component/school_fun_c';
import {
    AppointState,
    FacilitiesUnlockState,
    LuckDrawStautaSingle,
    RecruitNpcState,
    TaskReceivState,
} from 'app_b/ecs/component/school_show_c';
import { DecorationStoreC, FlyersC, StarStoreC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { getProfit } from 'app_b/ecs/system/school_fun_sys';
import { initLibraryBooks } from 'app_b/ecs/utils/cfg_tool';
import { BuffC } from 'app_b/scene/component/buff_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity, type World } from 'zu_utils/util/ecs';

interface Result {
    info?: { state: number } | null;
}

/**
 * Gives the same commands as the game's screens. Methods that return a number return the code of the game's answer, or
 * undefined if there was none.
 */
export class Office {
    constructor(private readonly world: World) {}

    private send(Answer: new () => Result, command: () => void): number | undefined {
        const result = this.world.single(Answer);
        const before = result.info;
        command();
        return result.info === before ? undefined : result.info?.state;
    }

    // ---- building

    /** Builds the room with this name, such as "school01$cla02". */
    buildRoom(uname: string) {
        const plan = [...getMap(RoomPlanCfg)!.values()].find((row) => row.uname === uname);
        return this.send(UnlockAreaRoomControlCmdC, () => {
            this.world.single(AreaRoomUnlockCmd).info = {
                areaPrefix: plan?.deleteUname ?? null,
                rayId: 0,
                pos: [0, 0, 0],
            };
        });
    }

    /** Returns the row of a facility's next level, if there is one. */
    nextLevel(uname: string): FacilitiesCfg | undefined {
        const level = (this.world.single(DecorationStoreC).info.decorationLevel.get(uname) ?? 0) + 1;
        return [...getMap(FacilitiesCfg)!.values()].find((row) => row.uname === uname && row.level === level);
    }

    buyFacility(uname: string) {
        const areaPrefix = uname.slice(0, uname.lastIndexOf('$'));
        return this.send(FacilitiesUnlockState, () => {
            this.world.single(FacilitiesUnlockCmd).info = {
                areaPrefix,
                uname,
                pid: this.nextLevel(uname)?.pidShow ?? '',
            };
        });
    }

    // ---- staff

    hire(npcType: number, id: number) {
        return this.send(RecruitNpcState, () => this.world.single(RecruitNpcCmdC).setCmd(npcType, true, id));
    }

    dismiss(uname: string) {
        const type = this.world.single(NpcStoreC).getNpcMap().get(uname) ?? 0;
        const eid = this.world.single(PreferbEntytyIndex).getEntryByUname(uname) ?? 0;
        const cfgId = this.world.fetchData(Entity, NpcFreeDataC).get(eid)?.getFreeData('cfgId');
        return this.send(RecruitNpcState, () =>
            this.world.single(RecruitNpcCmdC).setCmd(type, false, Number(cfgId), uname),
        );
    }

    seeCandidates(type: number) {
        this.world.single(RefreshRecruitCmdC).info = { type, isAd: false };
    }

    /** `teacher` is the teacher's `NpcIdxC.idx`. Both this number and `classroom` start at 1. */
    appoint(classroom: number, subject: string, teacher: number, isAppoint = true) {
        return this.send(AppointState, () =>
            this.world.single(AppointNpcCmdC).appointNpc(classroom, subject, teacher, isAppoint),
        );
    }

    appointMaster(teacher: number, isMaster = true) {
        return this.send(AppointState, () => this.world.single(AppointMasterCmdC).appointMaster(teacher, isMaster));
    }

    // ---- other commands

    claimTask(id = this.world.single(TaskStoreC).getCurrentTask()) {
        return this.send(TaskReceivState, () => {
            this.world.single(TaskReceiveCmdC).id = id;
        });
    }

    wish() {
        return this.send(LuckDrawStautaSingle, () => {
            this.world.single(LuckDrawCmdSingle).info++;
        });
    }

    emptyTill() {
        this.world.single(MarketGetCmdC).getMoney();
    }

    /** Solves the principal's task, such as to find a lost item. Returns false if there is none at the moment. */
    answerTask(): boolean {
        const task = this.world.single(RewardStateC);
        if (task.state) return false;
        const isFound = this.world.single(RewardC).getReward().type === RewardType.FIND;
        const { income } = getProfit([this.world.single(EconomyC), this.world.single(BuffC)]);
        this.world.single(RewardGetCmdC).setReward(RATE * income, isFound ? SUCCESS_ENERGY : FAIL_ENERGY);
        task.resetState();
        return true;
    }

    /** Starts the principal's skill: students celebrate. Returns false if the school doesn't have all stars. */
    celebrate(): boolean {
        const isReady = this.world.single(StarStoreC).totalStars === 5;
        if (isReady) this.world.single(SkillCmdC).releaseSkills();
        return isReady;
    }

    /** Gives a flyer to the next parent without one. */
    giveFlyer(): boolean {
        const parents = this.world.fetchData(Entity, NpcFreeDataC).iter();
        const [eid, data] = [...parents].find(([, one]) => one.getFreeData('flyers') === '0') ?? [];
        if (!eid || !data || this.world.single(FlyersC).totalNum === 0) return false;
        data.setFreeData('flyers', '1');
        this.world.single(FlyersEventCmdC).notifyEvent(1, eid);
        return true;
    }

    acceptGift(money: number) {
        this.world.single(AdvertCmdC).info = { money, buff: 0 };
    }

    buyBook(id: number) {
        const { collect_price, name } = initLibraryBooks().get(id) ?? { collect_price: 0, name: '' };
        this.world.single(UnlockBookCmd).info = { unlockBookId: id, unlockBookMoney: collect_price, name };
        return this.world.single(UnlockBookControlCmdC).getInfo();
    }
}
