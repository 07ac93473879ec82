import { writeNotify } from 'zu_utils/util/ecs';

export const BUFFDURATIONTYPE = { FOREVER: 0, DISCONTINUOUS: 1 } as const;

/** One effect of a card. `eventName` is its operation in `BuffManage`, `duration` is one of `BUFFDURATIONTYPE`. */
export interface Buff {
    buffId: number;
    eventName: string;
    probability: number | null;
    duration: number;
    money: number | null;
}

/** Effects of the player's cards, by `cardID` in the card table. */
export class BuffC {
    buffList = new Map<number, Buff[]>();
    @writeNotify _state = false;

    init(buffs: Map<number, Buff[]>) {
        this.buffList = buffs;
        this._state = !this._state;
    }

    get(cardId: number) {
        return this.buffList.get(cardId);
    }

    set(cardId: number, buffs: Buff[]) {
        this.buffList.set(cardId, buffs);
        this._state = !this._state;
    }
}

/** Whether an advertisement currently doubles the hourly income. */
export class AdBuffC {
    @writeNotify state = false;
}
