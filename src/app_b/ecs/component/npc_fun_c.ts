import { Component, writeNotify } from 'zu_utils/util/ecs';
import type { NpcData } from './npc_store_c';

/** Map entry that was written last. Listeners read it from the component. */
export interface Entry {
    key: string;
    value: unknown;
}

export class NpcTypeC extends Component {
    constructor(public ftype: number) {
        super();
    }
}

/** The character's number among those of its type. */
export class NpcIdxC extends Component {
    constructor(public idx: number) {
        super();
    }
}

/** Names of the long-term facts about a character. */
export type Fact =
    | 'blackboard'
    | 'bufftype'
    | 'byusedRelation'
    | 'cfgId'
    | 'classDesk'
    | 'classRandom'
    | 'classRoom'
    | 'classRoomDoor'
    | 'computer'
    | 'enrolment'
    | 'flyers'
    | 'gender'
    | 'hearth'
    | 'lockers'
    | 'lockersLine'
    | 'master'
    | 'platform'
    | 'station'
    | 'subject'
    | 'toiletLine'
    | 'tv'
    | 'waterdis'
    | 'waterdisLine';

/** Names of the flags of a character. */
export type Flag = 'isTruancy' | 'leave' | 'notDesk' | 'onGuide' | 'onTask' | 'punish' | 'stopClass';

/**
 * Data of a character: long-term facts such as its classroom (free data), the state of its current behaviour (behaviour
 * data), and flags such as `onTask` (special state). Saved stores share these `Map` objects, except for visitors.
 */
export class NpcFreeDataC extends Component {
    behaviorData: NpcData = new Map();
    specialState: NpcData = new Map();
    @writeNotify _freeDataState?: Entry;
    @writeNotify _refreshFreeData = false;
    @writeNotify _deleteFreeData = false;
    @writeNotify _behaviorData?: Entry;
    @writeNotify _specialState?: Entry;

    constructor(public freeData: NpcData = new Map()) {
        super();
    }

    getFreeData<T = string>(key: Fact) {
        return this.freeData.get(key) as T | undefined;
    }

    getAllFreeData() {
        return this.freeData;
    }

    setFreeData(key: Fact, value: unknown) {
        this.freeData.set(key, value);
        this._freeDataState = { key, value };
    }

    setAllFreeData(data: NpcData) {
        this.freeData = data;
        this._refreshFreeData = !this._refreshFreeData;
    }

    /** Notifies listeners to delete the saved free data. The component keeps its own. */
    deleteFreeData() {
        this._deleteFreeData = !this._deleteFreeData;
    }

    getBehaviorData<T = string>(key: string) {
        return this.behaviorData.get(key) as T | undefined;
    }

    getAllBehaviorData() {
        return this.behaviorData;
    }

    setBehavior(key: string, value: unknown) {
        this.behaviorData.set(key, value);
        this._behaviorData = { key, value };
    }

    setAllBehaviorData(data: NpcData) {
        this.behaviorData = data;
    }

    getSpecialState<T = boolean>(key: Flag) {
        return this.specialState.get(key) as T | undefined;
    }

    getAllSpecialState() {
        return this.specialState;
    }

    setSpecial(key: Flag, value: unknown) {
        this.specialState.set(key, value);
        this._specialState = { key, value };
    }

    setAllSpecialState(data: NpcData) {
        this.specialState = data;
    }

    noticeFreeData() {
        return this._freeDataState;
    }

    noticeBehavior() {
        return this._behaviorData;
    }

    noticeSpecial() {
        return this._specialState;
    }
}

/** Current or next state of the character. It selects the branch of the behaviour tree. */
export class BehaviorState extends Component {
    @writeNotify _state: string | null = null;

    set(name: string | null) {
        this._state = name;
    }

    get() {
        return this._state;
    }
}

/** Interaction with the player: the character waits for `waitType`, and a tap sets `interactType` to the same value. */
export class NpcInteractC extends Component {
    interactType: string | null = null;
    waitType: string | null = null;
    @writeNotify _state = false;

    creat(type: string) {
        this.waitType = type;
        this._state = !this._state;
        return type;
    }

    active(type: string) {
        this.interactType = type;
        this._state = !this._state;
    }

    check() {
        return this.interactType === this.waitType;
    }

    getWait() {
        return this.waitType;
    }

    reset() {
        this.interactType = null;
        this.waitType = null;
    }
}

export class NpcEventC extends Component {
    event: string | null = null;
    @writeNotify _state = false;

    appear(event: string | null) {
        this.event = event;
        this._state = !this._state;
    }
}

/** Direction to which the character turns once it has reached its target. */
export class NpcDirectionC extends Component {
    @writeNotify value: readonly number[] = [0, 0, 0];
}

/** Position to save for the character: usually where its last walk ended. */
export class NpcPositionUpdateCmdC extends Component {
    @writeNotify state: number[] | null = null;

    update(position: number[]) {
        this.state = position;
    }

    getUpdate() {
        return this.state;
    }
}

export class NpcMoodC extends Component {
    @writeNotify _state = false;

    constructor(public mood: number) {
        super();
    }

    getMood() {
        return this.mood;
    }

    /** Adds `change` to the mood, which stays between 0 and 100. */
    setMood(change: number) {
        this.mood = Math.min(Math.max(this.mood + change, 0), 100);
        this._state = !this._state;
    }
}

/** A student's points by subject. */
export class NpcAchievementC extends Component {
    achievement = new Map<string, number>([
        ['Chinese', 0],
        ['Math', 0],
    ]);
    @writeNotify _achievement?: { key: string; value: number };

    getAllInfo() {
        return this.achievement;
    }

    setAllInfo(points: Map<string, number>) {
        this.achievement = points;
    }

    getInfo(subject: string) {
        return this.achievement.get(subject);
    }

    setInfo(subject: string, points: number) {
        this.achievement.set(subject, points);
    }

    /** Adds to the points. `noticeAttr()` returns this gain, not the new total. */
    addInfo(subject: string, gain: number) {
        this.achievement.set(subject, (this.achievement.get(subject) ?? 0) + gain);
        this._achievement = { key: subject, value: gain };
    }

    noticeAttr() {
        return this._achievement;
    }
}

/** Attributes of a teacher, such as knowledge, skills and level. */
export class NpcAttrC extends Component {
    info: NpcData = new Map();
    @writeNotify _attr?: Entry;

    setAllAttrInfo(info: NpcData) {
        this.info = info;
    }

    getAllAttrInfo() {
        return this.info;
    }

    setAttr(key: string, value: unknown) {
        this.info.set(key, value);
        this._attr = { key, value };
    }

    getAttr<T = number>(key: string) {
        return this.info.get(key) as T | undefined;
    }

    noticeAttr() {
        return this._attr;
    }
}

/** Work of a chef, set by its behaviour tree. Chefs in the state "cook" produce food. */
export class NpcDormancyStateC extends Component {
    @writeNotify _state: string | null = null;

    set(name: string | null) {
        this._state = name;
    }

    get() {
        return this._state;
    }
}
