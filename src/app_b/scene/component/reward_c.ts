import { writeNotify } from 'zu_utils/util/ecs';

/** Tasks that the principal is rewarded for. */
export enum RewardType {
    QA = 'ques_answer',
    FIND = 'find_item',
    SLEEP = 'doze_off',
}

export interface RewardInfo {
    type: RewardType | null;
    taskId: number | null;
    /** Entity id of the student who is involved in the task; 0 if there is none. */
    npcId: number;
    pos: number[] | null;
}

/** The reward task that was started last. It stays here after its end. */
export class RewardC {
    rewardInfo: RewardInfo = { type: null, taskId: 0, npcId: 0, pos: null };
    @writeNotify _state = false;

    setReward(type: RewardType | null, taskId: number | null = null, npcId = 0, pos?: number[] | null) {
        this.rewardInfo = { type, taskId, npcId, pos: pos ?? null };
        this._state = !this._state;
    }

    getReward() {
        return this.rewardInfo;
    }
}

/** Whether a new task may begin, and the countdown of the running one in game seconds. */
export class RewardStateC {
    state = true;
    timer = 0;

    resetState() {
        this.state = true;
        this.timer = 0;
    }
}
