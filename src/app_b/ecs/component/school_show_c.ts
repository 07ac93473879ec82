import type { ExamReport } from 'app_b/utils/exam_report';
import { Bool, json } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { Saved, saved } from './saved';

// Results of the player's commands, and events of the simulation, for the GUI and the scene.

export const FacilitiesStateFlag = { isMax: -1, condition: -2, moneyErr: -3, diamondErr: -4, success: 1 } as const;

export const TaskReceivStateFlag = { idError: -1, condition: -2, complete: -3, success: 1 } as const;

export const RecruitNpcStateFlag = {
    errorNpcType: -1,
    numIsMax: -2,
    errorCurrency: -3,
    errorCondition: -4,
    errHaveNpc: -5,
    notMoney: -6,
    errIncome: -7,
    success: 1,
    dismiss: 2,
} as const;

export const AppointStateFlag = { on: 1, off: -1, master: 2, offMas: 3, appointErr: 4 } as const;

export class FacilitiesUnlockState {
    /** `level` is the previous one; undefined for a new facility. */
    @writeNotify info?: {
        state: number;
        data?: { uname: string; areaPrefix: string; level?: number; pid: string };
    };
}

export class TaskReceivState {
    @writeNotify info?: { state: number };
}

interface RecruitData {
    /** Number of employees of the type: before a hire, after a dismissal. */
    num: number;
    beforeRoom: string;
    type: number;
    level?: number;
    name?: string;
    image?: string;
    pay?: number;
}

export class RecruitNpcState {
    @writeNotify info?: { state: number; data?: RecruitData };
}

export class AppointState {
    @writeNotify info?: { state: number; data?: { classRoom: string } };
}

export class LuckDrawStautaSingle {
    @writeNotify info?: { state: number; data: { info: { aid: number; num: number }[] } };
}

/** Starts a dialogue or the next step of a guide. */
export class TrrigleDialog {
    @writeNotify dialogId?: number;
}

export type RedPoint = 'task' | 'tea' | 'chef' | 'fin' | 'appo';

export class RedPointState {
    info = new Map<RedPoint, boolean>([
        ['task', false],
        ['tea', true],
        ['chef', true],
        ['fin', true],
        ['appo', true],
    ]);
    @writeNotify state = true;

    setRedPoint(badge: RedPoint, shown: boolean) {
        this.info.set(badge, shown);
        this.state = !this.state;
    }

    getRedPoint() {
        return this.info;
    }
}

interface KnowledgeShow {
    start: number;
    diff: number;
    state: boolean;
    id: number | null;
    type: string;
}

export class KnowledgeShowC {
    info: KnowledgeShow | null = null;
    @writeNotify state = true;

    changeState(start: number, diff: number, state: boolean, id: number | null = null, type = '') {
        this.info = { start, diff, state, id, type };
        this.state = !this.state;
    }
}

/** Whether an exam report waits for the player to take its prize. */
export class GraduationShowC extends Saved {
    @saved(Bool) @writeNotify state = false;
}

/** Report of the last exam, with the marks of that time. */
export class ExamReportC extends Saved {
    @saved(json<ExamReport | undefined>()) report?: ExamReport;
}

export class StopClassShowC {
    @writeNotify state = false;
}

/** Set when a parent sends a child to the school because of a flyer. `id` is the parent's entity. */
export class FlyersShowC {
    @writeNotify id?: number;
}

/** Whether the sponsor offers money. */
export class SendMoneyState {
    @writeNotify state = false;
}

export class InternetShowCmdC {
    cardState: unknown;
    @writeNotify state = false;

    changeCardState(cardState: unknown) {
        this.cardState = cardState;
        this.state = !this.state;
    }
}

const MESSAGE_SECONDS = 4;

/** Unread messages. The player opens the next one with the button at the left edge. */
export class TeacherLeveupShowC {
    data: string[] = [];
    timer = 0;
    @writeNotify showOrHideState?: 'show' | 'hide';

    addMsg(text: string) {
        if (this.data.length === 0) {
            this.showOrHideState = 'show';
            this.timer = MESSAGE_SECONDS;
        }
        this.data.push(text);
    }

    getMsg() {
        return this.data;
    }

    getFirstMsg() {
        const first = this.data.shift();
        if (this.data.length === 0) this.showOrHideState = 'hide';
        else this.timer = MESSAGE_SECONDS;
        return first;
    }
}
