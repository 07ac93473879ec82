import { Bool, Str, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { fields, Saved, saved } from './saved';

// Commands. Listeners run synchronously, before the write returns.

interface CreateInfo {
    behavior: string | null;
    npcType: number;
    position?: readonly number[] | null;
}

interface CreateInitInfo {
    idx?: number;
    /** Prefab id of the model. */
    pid?: string;
    uname?: string;
    /** Row id in the staff tables. */
    cfgId?: number;
    enrolment?: boolean;
}

export class NpcCreateCmdC {
    /** Used only while a character is being created. */
    createNpcInitInfo: CreateInitInfo = {};
    @writeNotify info?: CreateInfo;

    /** Creates a character. With `uname`, it gets this name and the data that is saved under it. */
    createNpc(
        behavior: string | null,
        npcType: number,
        position?: readonly number[] | null,
        uname?: string | null,
        enrolment = false,
    ) {
        if (uname) this.createNpcInitInfo.uname = uname;
        if (enrolment) this.createNpcInitInfo.enrolment = true;
        this.info = { behavior, npcType, position };
    }

    getCreateInfo() {
        return this.info;
    }

    clearBeforeData() {
        this.createNpcInitInfo = {};
    }
}

/**
 * Removes one character by name or entity, all of a type, or all if no field is set. Visitors can only be removed by
 * name or entity.
 */
export class NpcDestroyCmdC {
    @writeNotify info?: { npcType?: number; uname?: string; eid?: number };
}

export class NpcMoodVariationCmdC {
    /** `state` is the activity that has ended, `expression` what the character shows. */
    @writeNotify info?: { eid: number; state?: string | null; expression?: string; success?: boolean };
}

/** Adds a student to its classroom's list in `KnowledgeC`, or removes the student. */
export class NpcKnowledgeDirtyCmdC {
    @writeNotify info?: { eid: number; add: boolean };
}

export class NpcExpressionCmdC {
    info?: { eid: number; state: string; addMood?: boolean };
    @writeNotify _state = false;

    setExpression(eid: number, state = 'happy', addMood?: boolean) {
        if (!eid) return;
        this.info = { eid, state, addMood };
        this._state = !this._state;
    }

    getExpression() {
        return this.info;
    }
}

interface BehaviorEnd {
    eid: number;
    state: string;
    success?: boolean;
}

export class NpcBehaviorEndCmdC {
    info?: BehaviorEnd;
    @writeNotify _state = false;

    set(info?: BehaviorEnd | null) {
        if (!info) return;
        this.info = info;
        this._state = !this._state;
    }

    get() {
        return this.info;
    }
}

/** Mood changes of students: `showInfo` is the one to display now, `mapInfo` has sums by character. */
export class NpcMoodShowC {
    showInfo: { id: number; value: number } | null = null;
    mapInfo = new Map<number, number>();
    @writeNotify state = false;

    setShowInfo(id: number, value: number) {
        this.showInfo = { id, value };
        this.changeState();
    }

    getShowInfo() {
        return this.showInfo;
    }

    changeState() {
        this.state = !this.state;
    }

    addInfo(id: number, change: number) {
        this.mapInfo.set(id, (this.mapInfo.get(id) ?? 0) + change);
    }

    geMap() {
        return this.mapInfo;
    }

    removeMap() {
        this.mapInfo.clear();
    }
}

/** Sent when a student's missing desk has been built. */
export class UnlockBreakC {
    breakInfo: { eid: number; target: string | null } = { eid: 0, target: null };
    @writeNotify _state = false;

    notify(eid: number, target: string | null = null) {
        this.breakInfo = { eid, target };
        this._state = !this._state;
    }

    get() {
        return this.breakInfo;
    }
}

/** Sent when the mood of a student is so low that the class may strike. */
export class NpcStopClassCmdC {
    @writeNotify id?: number;

    setId(id: number) {
        this.id = id;
    }

    getId() {
        return this.id;
    }
}

export class NpcEnrolmentEndCmdC {
    @writeNotify state = false;

    update() {
        this.state = !this.state;
    }
}

export class DestroyAdNpcCmdC {
    @writeNotify state = true;

    destroyAd() {
        this.state = !this.state;
    }
}

/** Average mood of the enrolled students. On day 4 of a term, new school states except `leave_school` set it to 100. */
export class NpcTotalMoodC {
    @writeNotify info = 100;
}

/** Makes a student show that its class is on strike. */
export class StopClassShowCmdC {
    @writeNotify id = 0;
    @writeNotify className = '';
}

// ---- logged commands: decisions of the player about staff

interface RecruitOrder {
    npcType: number;
    /** False to dismiss. */
    isRecruit: boolean;
    /** Row id of the candidate or employee. */
    id: number;
    /** Name of the dismissed person. */
    uname: string;
}

export class RecruitNpcCmdC extends Saved {
    @saved(fields<RecruitOrder>({ npcType: U32, isRecruit: Bool, id: U32, uname: Str }))
    @writeNotify
    info?: RecruitOrder;

    setCmd(npcType: number, isRecruit: boolean, id?: number | null, uname?: string | null) {
        this.info = { npcType, isRecruit, id: id || 0, uname: uname || '' };
    }

    get() {
        return this.info;
    }
}

interface Appointment {
    /** Number of the classroom, 1 to 6. */
    classRoom: number | null;
    subject: string | null;
    /** `NpcIdxC.idx` of the teacher. */
    npcId: number | null;
    isAppoint: boolean | null;
}

export class AppointNpcCmdC extends Saved {
    @saved(fields<Appointment>({ classRoom: U32, subject: Str, npcId: U32, isAppoint: Bool }))
    @writeNotify
    appointInfo: Appointment = { classRoom: null, subject: null, npcId: null, isAppoint: null };

    appointNpc(classRoom: number, subject: string, npcId: number, isAppoint = true) {
        this.appointInfo = { classRoom, subject, npcId, isAppoint };
    }

    get() {
        return this.appointInfo;
    }
}

interface MasterAppointment {
    /** `NpcIdxC.idx` of the teacher. */
    id: number | null;
    isMaster: boolean | null;
}

export class AppointMasterCmdC extends Saved {
    @saved(fields<MasterAppointment>({ id: U32, isMaster: Bool }))
    @writeNotify
    masterAppintInfo: MasterAppointment = { id: null, isMaster: null };

    appointMaster(id: number, isMaster: boolean) {
        this.masterAppintInfo = { id, isMaster };
    }
}
