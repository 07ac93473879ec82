import { floatOperation } from 'app_a/util/tool';
import { FLYERS_LIMIT } from 'app_b/cfg/basics/basics.struct';
import { initDecoration } from 'app_b/ecs/utils/cfg_tool';
import { ZUSYS } from 'zu_sys/index';
import { arr, Bool, map, Str, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { fields, Store, saved } from './saved';

const MODULE = 'app_b/ecs/component/school_store_c';

export interface Decoration {
    unlockList: string[];
    decorationLevel: Map<string, number>;
    nodeTree: Map<string, string>;
    tipsList: string[];
    completed: number;
}

/** Built rooms and facilities with their levels. Nodes are identified by their `uname` in the scene. */
export class DecorationStoreC extends Store {
    @saved(
        fields<Decoration>({
            unlockList: arr(Str),
            decorationLevel: map(Str, U32),
            nodeTree: map(Str, Str),
            tipsList: arr(Str),
            completed: U32,
        }),
    )
    info: Decoration = startingDecoration();
    @writeNotify _state = false;

    getUnlockList(): string[] {
        const list = this.info.unlockList;
        if (!list && ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('已解锁建筑设施列表错误');
        return list;
    }

    facilitiesLockSuccess(uname: string, pid: string, level: number) {
        this.addListData(uname, pid, level === 1);
    }

    /** Adds a room and its facilities (`subRooms`), replaces signs (`tips`: old to new) and removes the room's lock. */
    areaRoomLockSuccess(
        uname: string,
        pid: string,
        subRooms?: ReadonlyMap<string, string> | null,
        tips?: ReadonlyMap<string, string> | null,
        removed?: string | null,
    ) {
        this.addListData(uname, pid, true);
        for (const [name, subPid] of subRooms ?? []) this.addListData(name, subPid, true);
        for (const [old, next] of tips ?? []) this.replaceTip(old, next);
        if (removed) this.info.nodeTree.delete(removed);
    }

    /** Adds a node or raises its level. Locks have no level and aren't added to `unlockList`. */
    addListData(uname: string, pid: string, restartLevel: boolean) {
        const { info } = this;
        if (!isLock(pid)) {
            if (!info.unlockList.includes(uname)) info.unlockList.push(uname);
            const level = restartLevel ? 0 : (info.decorationLevel.get(uname) ?? 0);
            info.decorationLevel.set(uname, level + 1);
        }
        info.nodeTree.set(uname, pid);
        info.completed++;
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(`建筑完成度：${info.completed}`);
        this.noticeListen();
    }

    noticeListen() {
        this._state = !this._state;
    }

    private replaceTip(old: string, next: string) {
        const { tipsList } = this.info;
        const at = old ? tipsList.indexOf(old) : -1;
        if (at >= 0) tipsList.splice(at, 1);
        if (next) tipsList.push(next);
    }
}

function isLock(pid: string): boolean {
    return pid.includes('_lock') && !pid.includes('_lockers');
}

function startingDecoration(): Decoration {
    const rows = [...(initDecoration()?.values() ?? [])];
    return {
        unlockList: rows.filter((row) => row.lockList).map((row) => row.uname),
        decorationLevel: new Map(rows.filter((row) => row.level).map((row) => [row.uname, row.level])),
        nodeTree: new Map(rows.filter((row) => row.pid).map((row) => [row.uname, row.pid])),
        tipsList: rows.map((row) => row.isTips).filter((tip) => tip),
        completed: 0,
    };
}

/** Total income, including the initial money, and total spending. The difference is the school's money. */
export class CurrencyStoreC extends Store {
    @saved(fields<{ add: number; cost: number }>({ add: U32, cost: U32 }))
    info = { add: 3000, cost: 0 };
    @writeNotify _stateG = false;

    hasCurrency(): number {
        return this.info.add - this.info.cost;
    }

    /** Whether the school has enough money. Free items are available even with debts. */
    canPay(price: number): boolean {
        return price <= 0 || this.hasCurrency() >= price;
    }

    /** Adds a positive amount to the income, or to the spending if `income` is false. */
    changeMoney(amount: number, income = true) {
        if (amount === 0) return;
        const total = income ? 'add' : 'cost';
        const sum = floatOperation(this.info[total], amount, 'add', 1);
        if (!Number.isFinite(sum)) return;
        this.info[total] = Math.floor(sum);
        this._stateG = !this._stateG;
    }
}

/** Counters by the name of an action. */
export class ActionStoreC extends Store {
    @saved(map(Str, U32)) action = new Map<string, number>();
    @writeNotify _state = true;

    set(name: string, value: number) {
        this.action.set(name, value);
        this._state = !this._state;
    }

    get(name: string) {
        return this.action.get(name);
    }

    getList() {
        return this.action;
    }
}

/** Current task of the player; 0 when all are done. */
export class TaskStoreC extends Store {
    @saved(U32) currentId = 1;
    @writeNotify _state = false;

    setNextTask(id: number) {
        this.currentId = id;
        this._state = !this._state;
    }

    getCurrentTask() {
        return this.currentId;
    }
}

const MAX_STARS = 5;

/** Stars that the player has earned for the principal's skill. */
export class StarStoreC extends Store {
    @saved(U32) @writeNotify totalStars = 0;
    declare private _totalStars: number;

    /** Writes the private field, so that no listener is notified. */
    addTotal(count: number) {
        this._totalStars = Math.min(this._totalStars + count, MAX_STARS);
    }

    clearTotal() {
        this._totalStars = 0;
    }
}

interface RewardDue {
    type: string;
    stars: number;
    /** Name of the item that was found. `picName` is its image. */
    name: string;
    picName: string;
}

const NOTHING: RewardDue = { type: '', stars: 0, name: '', picName: '' };

/** Reward of a finished task that the player hasn't collected yet. */
export class RewardDueC extends Store {
    @saved(fields<RewardDue>({ type: Str, stars: U32, name: Str, picName: Str }))
    @writeNotify
    info = NOTHING;

    clear() {
        this.info = NOTHING;
    }
}

/** Number of the principal's tasks that the player has finished, even with a wrong answer. */
export class StageStoreC extends Store {
    @saved(U32) taskIndex = 0;
    @writeNotify _state = false;

    setNextTask() {
        this.taskIndex++;
        this._state = !this._state;
    }

    getTaskIndex() {
        return this.taskIndex;
    }
}

/** Buff of the principal's skill. `lastTime` is the remaining time in game seconds. */
export class RewardBuffC extends Store {
    @saved(Bool) state = false;
    @saved(U32) lastTime = 0;
}

/**
 * Buff that doubles the income after an ad. `lastTime` is its remaining time, `coolingTime` the remaining pause after
 * it, both in game seconds.
 */
export class DoubleProfitBuffC extends Store {
    @saved(Bool) state = false;
    @saved(U32) lastTime = 0;
    @saved(U32) coolingTime = 0;
}

/** Income of the shop that the player hasn't collected yet. */
export class MarketMoneyC extends Store {
    @saved(U32) @writeNotify colletMoney = 0;
    @writeNotify show = false;

    addMoney(amount: number) {
        if (this.colletMoney === 0) this.show = true;
        this.colletMoney += amount;
    }

    clearMoney() {
        this.colletMoney = 0;
    }
}

/** `total` is the knowledge of the current term, `schoolTotal` the highest that any term has reached. */
export class KnowledgeC extends Store {
    @saved(U32) @writeNotify schoolTotal = 0;
    @saved(U32) total = 0;
    /** Students by classroom. */
    stuNum = new Map<string, number[]>();

    /** Adds a student to a classroom, unless it is there already. */
    addStuNum(room: string, id: number) {
        const students = this.stuNum.get(room);
        if (!students) this.stuNum.set(room, [id]);
        else if (!students.includes(id)) students.push(id);
    }

    deleteStu(room: string, id: number) {
        const students = this.stuNum.get(room) ?? [];
        const at = students.indexOf(id);
        if (at >= 0) students.splice(at, 1);
    }
}

/** A finished term, for the graduation screen. */
export class GraduationC extends Store {
    @saved(U32) knowledge = 0;
    @saved(U32) ter = 0;
    @saved(U32) student = 0;
    @saved(Bool) state = true;
    @saved(U32) chinese = 0;
    @saved(U32) math = 0;

    setInfo(knowledge: number, ter: number, student: number, chinese: number, math: number) {
        Object.assign(this, { knowledge, ter, student, chinese, math, state: false });
    }

    deleteInfo() {
        this.setInfo(0, 0, 0, 0, 0);
        this.state = true;
    }
}

/** Flyers that the player can hand to parents to get new students. */
export class FlyersC extends Store {
    @saved(U32) @writeNotify totalNum = 16;
    @saved(U32) autoIncreaceTime = 0;
    @saved(U32) recruitNum = 0;
    maxNum = FLYERS_LIMIT;

    /**
     * Adds or removes flyers. Returns false if there were already `maxNum`, or fewer than `count` to remove. A single
     * gift may exceed the limit.
     */
    changeTotal(count: number, add = true): boolean {
        if (add) {
            if (this.totalNum >= this.maxNum) return false;
            this.totalNum += count;
            return true;
        }
        this.totalNum -= count;
        if (this.totalNum < 0) {
            this.totalNum = 0;
            return false;
        }
        this.recruitNum++;
        return true;
    }
}

export class SchoolLevelC extends Store {
    @saved(U32) @writeNotify level = 1;

    updateLevel(level: number) {
        if (level !== this.level) this.level = level;
    }

    get() {
        return this.level;
    }
}

interface LuckDrawInfo {
    /** Number of all draws so far, plus one. */
    frequency: number;
    free: number;
    /** Frame from which the next draw is allowed. */
    timer: number;
    num: number;
    /** Time of the last daily reset, in milliseconds. */
    last_day: number;
}

export class LuckDrawInfoSingle extends Store {
    @saved(fields<LuckDrawInfo>({ frequency: U32, free: U32, timer: U32, num: U32, last_day: U32 }))
    @writeNotify
    info: LuckDrawInfo = { frequency: 1, free: 0, timer: 0, num: 0, last_day: 0 };
}

/**
 * Enrolment: at most `maxStuNum` more students come without a flyer until the next lesson begins. `nextTime` and
 * `nextCreatePar` are the seconds of the day at which the next student and the next parent appear.
 */
export class StuEnrollStoreC extends Store {
    @saved(Bool) dirty = false;
    @saved(U32) maxStuNum = 0;
    @saved(U32) nextTime = 0;
    @saved(U32) nextCreatePar = 0;
    @saved(U32) intervalTime = 0;

    timeReset() {
        Object.assign(this, { maxStuNum: 0, nextTime: 0, nextCreatePar: 0, intervalTime: 0 });
    }
}

/** Progress of the guides, and what the player can't tap yet. */
export class NewBieStepStorC extends Store {
    @saved(U32) @writeNotify step = 0;
    /** Whether the first guide is running. */
    @saved(Bool) isNewbie = true;
    /** Step of the guide to the principal's reward tasks; 99 while it isn't running. */
    @saved(U32) poupedQues = 99;
    @saved(Bool) waterdisFlag = true;
    @saved(Bool) plantsFlag = false;
    @saved(Bool) flyAd = false;
    @saved(Bool) clickFlyAd = true;
    @saved(Bool) clickParent = true;
    /** Steps of the guides to the exam and to the library: 0 at first, 99 when they are done. */
    @saved(U32) middleEaxmStep = 0;
    @saved(U32) libraryStep = 0;

    cannotClickAreaRoom = true;
    cannotClickGetNpc = true;
    cannotClickGetRewards = true;
    cannotClickUpFlica = true;
    cannotClickBuildLand = true;
    cannotClickBlankArea = true;
    showProfit = false;
}
