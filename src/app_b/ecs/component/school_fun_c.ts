import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { floatOperation } from 'app_a/util/tool';
import { initUsedTime } from 'app_b/ecs/utils/cfg_tool';
import {
    type CardEffect,
    type Cell,
    type InternetCardInfo,
    initCard,
    type TimedCard,
} from 'app_b/scene/manage/internet_manage';
import { getRoomPlanUnlockFacilities } from 'app_b/utils/school_decoration_tool';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { json, map, Str } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { Store, saved } from './saved';
import { DecorationStoreC } from './school_store_c';

// ---- saved with the school

/** Current state of the school's timeline, such as "have_class" or "night". */
export class GlobalSchoolState extends Store {
    @saved(Str) @writeNotify _state: string | null = null;

    set(name: string) {
        this._state = name;
    }

    get() {
        return this._state;
    }
}

export interface SubjectBonus {
    chinese: number;
    math: number;
}

/** Bonus of the class masters: `buffInfo` applies to running lessons, `showInfo` to the appointment screen. */
export class AcheveBindClassC extends Store {
    @saved(map(Str, json<SubjectBonus>())) buffInfo = new Map<string, SubjectBonus>();
    showInfo = new Map<string, SubjectBonus>();

    setClassInfo(room: string, bonus: SubjectBonus, shown = true) {
        (shown ? this.showInfo : this.buffInfo).set(room, bonus);
    }

    getClassInfo(room: string, shown = true): SubjectBonus {
        return (shown ? this.showInfo : this.buffInfo).get(room) ?? { chinese: 0, math: 0 };
    }

    deleteClassInfo(room: string) {
        this.setClassInfo(room, { chinese: 0, math: 0 }, true);
        this.setClassInfo(room, { chinese: 0, math: 0 }, false);
    }
}

// ---- not saved

export class FirstInitSceneNodeLibCmdC {
    @writeNotify _creat = false;

    load() {
        this._creat = !this._creat;
    }
}

export class SwitchSchoolStateCmdC {
    @writeNotify info?: { state: string; day: number };

    setInfo(state: string, day: number) {
        this.info = { state, day };
    }
}

/** Sent when the player has tapped the bubble over a student. */
export class NpcInteractPickCmdC {
    @writeNotify eid: number | null = null;

    pickEid(eid: number) {
        this.eid = eid;
    }

    getEid() {
        return this.eid;
    }
}

/** Sent when the player hasn't tapped a student in time. */
export class NpcInteractEnevtEndCmdC {
    @writeNotify eid: number | null = null;

    eidEnd(eid: number) {
        this.eid = eid;
    }

    getEid() {
        return this.eid;
    }
}

/** Sent when a student arrives where an event of two students begins, such as a fight. */
export class NpcStartWaitEventCmdC {
    @writeNotify info?: { eid: number; eventName: string };

    startWait(eid: number, eventName: string) {
        this.info = { eid, eventName };
    }

    getInfo() {
        return this.info;
    }
}

/** Opens or closes enrolment, in which new students and parents appear from time to time. */
export class ContinuedCreateTimeCmdC {
    @writeNotify state = false;

    start() {
        this.state = true;
    }

    end() {
        this.state = false;
    }
}

/** True from the moment in which the player sees the school. */
export class LoginMainEndCmdC {
    @writeNotify state = false;
}

export class SkippingNightCmdC {
    @writeNotify state = false;

    skip(state: boolean) {
        this.state = state;
    }

    getState() {
        return this.state;
    }
}

interface RoomUnlock {
    hammerPos: number[];
    rayId: number | null;
    effPid: string;
    realPreUname: string;
    playAnimationUname: string;
}

/** Progress of a room purchase: refused, being built or ready, as a code of `WaitStateFlag`. */
export class UnlockAreaRoomControlCmdC {
    @writeNotify info: { state: number; data?: RoomUnlock | null } | null = null;
    /** Pool id of the building effect. */
    recFlag?: number;
    /** Rooms that are paid for, but not built yet. */
    building = new Set<string>();

    setInfo(state: number, data?: RoomUnlock | null) {
        this.info = { state, data };
    }

    getInfo() {
        return this.info;
    }
}

/** Loads or replaces nodes: a single one, or all of a map from names to prefab ids. */
export class SceneDataUpdateLoadCmdC {
    updataInfo?: { pid: string; uname: string } | ReadonlyMap<string, string>;
    @writeNotify updata = false;

    updataPre(uname: string, pid: string) {
        this.updataInfo = { pid, uname };
        this.updata = !this.updata;
    }

    updataList(pids: ReadonlyMap<string, string>) {
        this.updataInfo = pids;
        this.updata = !this.updata;
    }

    getInfo() {
        return this.updataInfo;
    }
}

/** Activities that a facility makes longer or shorter, by the attribute that holds the change in game seconds. */
const USE_OF_ATTRIBUTE: Record<string, string> = {
    regTime: 'paycost_used',
    cookTime: 'chef_work',
    eatTime: 'eat_used',
};

/** Durations of activities such as `eat_used`, in simulated milliseconds. */
export class BehaviorUseTime {
    usedTime = new Map<string, number>();

    constructor() {
        this.init();
    }

    /** Computes the times from `behavior_duration` and the built facilities. The times aren't saved. */
    init() {
        for (const { cfgState, duration } of initUsedTime().values()) {
            if (duration) this.setTime(cfgState, floatOperation(duration, 1000, 'mul'));
        }
        const decoration = save_con.world?.fetchSingle(DecorationStoreC)?.data;
        const rows = [...(getMap(FacilitiesCfg)?.values() ?? [])];
        if (!decoration) return;
        for (const row of getRoomPlanUnlockFacilities(rows, decoration.info)) this.addFacility(row);
    }

    getTime(state: string) {
        return this.usedTime.get(state);
    }

    setTime(state: string, time: number) {
        this.usedTime.set(state, time);
    }

    /** Applies the attributes of a new or improved facility. */
    addFacility({ attribute }: FacilitiesCfg) {
        for (const { k, v } of attribute) {
            const state = USE_OF_ATTRIBUTE[k];
            if (!state || !v) continue;
            const bonus = floatOperation(v, 1000, 'mul');
            this.setTime(state, floatOperation(this.getTime(state) ?? 0, bonus, 'add'));
        }
    }
}

/** Sent regularly, and when the school's money may have changed, so that the amount and the time are saved. */
export class RevenueTimeStampCmdC {
    @writeNotify _state = true;

    storage() {
        this._state = !this._state;
    }
}

export class KnowledgeChangeCmdC {
    /** True for a gain, false for a deduction. */
    cmdType = false;
    info: { stuId: number; teaId: number } | null = null;
    deduct = 0;
    @writeNotify state = false;

    addknow(stuId: number, teaId: number) {
        this.info = { stuId, teaId };
        this.cmdType = true;
        this.state = !this.state;
    }

    deductknow(amount: number) {
        this.deduct = amount;
        this.cmdType = false;
        this.state = !this.state;
    }
}

/** Requests of the first guide. `showUnlock` updates the main screen, and marks the canteen if it isn't built yet. */
export class NoviceShowCmdC {
    @writeNotify showIncome = false;
    @writeNotify showUnlock = false;
}

/** Whether a parent is convinced by the flyer. */
export class FlyersResultC {
    result?: boolean;
    id?: number;
    @writeNotify state = false;

    set(result: boolean, id: number) {
        this.result = result;
        this.id = id;
        this.state = !this.state;
    }
}

export class MsgCmdC {
    info: { msgIndex: number; id: number } | null = null;
    @writeNotify b = false;

    setmsg(msgIndex: number, id: number) {
        this.info = { msgIndex, id };
        this.b = !this.b;
    }

    getmsg() {
        return this.info;
    }
}

/** Wages that were paid while the player was away. */
export class SalaryStoreC {
    info = 0;
}

export class MoneyChangesC {
    startInfo = { add: 0, cost: 0 };
    endInfo = { add: 0, cost: 0 };

    setStartInfo(add: number, cost: number) {
        this.startInfo = { add, cost };
    }

    setEndInfo(add: number, cost: number) {
        this.endInfo = { add, cost };
    }

    getInfo() {
        return { add: this.endInfo.add - this.startInfo.add, cost: this.endInfo.cost - this.startInfo.cost };
    }
}

/** Students who graduated while the player was away. */
export class GraduationNumC {
    @writeNotify info = 0;

    add(count: number) {
        this.info += count;
    }
}

export class FoodNumC {
    @writeNotify num = 0;
}

/** State of the internet café's game. */
export class InterNetBarC {
    teather = initCard();
    /** Four rows of four cards. A card that lies face down is null. */
    cardList: (InternetCardInfo | null)[][] = [0, 1, 2, 3].map(() => [null, null, null, null]);
    /** Position of the teacher. */
    currIdx: Cell = [0, 0];
    teaId = 0;
    limit: TimedCard[] = [];
    movenNum = 20;
    /** Cards opened and fights fought. */
    rounds = 0;
    lastCard = 0;
    /** Students who are still hidden. */
    stuNum = 3;
    /** Number of enemies beaten since the last student was found. */
    enemyNum = 0;
    /** Counts drawn cards other than enemies. Once there are enough, the rules may force an enemy. */
    noEnemy = 0;
    /** Students who will come to the school. */
    addStuNum = 0;
    /** Effect of the opened card on a teacher who steps onto it. */
    internetArg: CardEffect | null = null;
    /** Cards that are visible until the teacher has chosen one. */
    insight: Cell[] = [];
    /**
     * By kind of card: `drawn` is the number of drawn cards, minus fights with drawn masters. `pause` counts draws:
     * while the count is low, no card of the kind can be drawn. For viruses, it only counts after round 20.
     */
    cardRounds = {
        equip: { drawn: 0, pause: 0 },
        Wei: { drawn: 0 },
        Jie: { pause: 0 },
        Master: { drawn: 0 },
        Virus: { pause: 0 },
    };
}

/** Result of unlocking a book, as a code of `BookStateFlag`. */
export class UnlockBookControlCmdC {
    currentName: string | null = null;
    currentId: number | null = null;
    @writeNotify state: number | null = null;

    setInfo(code: number) {
        this.state = code;
    }

    getInfo() {
        return this.state;
    }
}

export class SpecialUnlockBookControlCmdC extends UnlockBookControlCmdC {}

export class ClickLeftBtnCmdC {
    @writeNotify state = false;

    click() {
        this.state = !this.state;
    }
}
