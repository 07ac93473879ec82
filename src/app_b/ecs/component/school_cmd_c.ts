import type { BonBuffer } from 'zu_utils/serialization/bon';
import { FALSE, TRUE } from 'zu_utils/serialization/bon/tags';
import { arr, Bool, F32, Str, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { fields, Saved, saved } from './saved';

// Commands of the player to the rules. Writing the notifying field runs the command, so the other fields must be set
// before. Commands in `NEED_SAVE_CMD` are logged, and repeated when the school is opened again.

export class SaveCmd extends Saved {
    @writeNotify _b = false;

    save() {
        this._b = !this._b;
    }
}

interface RoomOrder {
    /** Name of the lock in place of the room. */
    areaPrefix: string | null;
    /** Pool id of the sign over the lock. `pos` is the sign's position. */
    rayId: number | null;
    pos: number[];
}

export class AreaRoomUnlockCmd extends Saved {
    @saved(fields<RoomOrder>({ areaPrefix: Str, rayId: U32, pos: arr(F32) }))
    @writeNotify
    info: RoomOrder = { areaPrefix: null, rayId: null, pos: [] };
}

export class TaskReceiveCmdC extends Saved {
    @saved(U32) @writeNotify id = 1;
}

interface FacilityOrder {
    /** Name of the room. */
    areaPrefix: string;
    uname: string;
    /** Prefab id of the facility at its new level. */
    pid: string;
}

export class FacilitiesUnlockCmd extends Saved {
    @saved(fields<FacilityOrder>({ areaPrefix: Str, uname: Str, pid: Str }))
    @writeNotify
    info?: FacilityOrder;
}

/** Makes a lucky draw. `info` counts the draws. */
export class LuckDrawCmdSingle extends Saved {
    @saved(U32) @writeNotify info = 0;
}

export class RewardGetCmdC extends Saved {
    @saved(fields<{ money: number; stars: number }>({ money: U32, stars: U32 }))
    reward = { money: 0, stars: 0 };
    @writeNotify _state = false;

    setReward(money: number, stars = 0) {
        this.reward = { money, stars };
        this._state = !this._state;
    }

    getReward() {
        return this.reward;
    }

    override bonDecode(buffer: BonBuffer) {
        super.bonDecode(buffer);
        this._state = !this._state;
        return this;
    }
}

/** Starts the principal's skill. `time` counts its uses. */
export class SkillCmdC extends Saved {
    @saved(U32) @writeNotify time = 0;

    releaseSkills() {
        this.time++;
    }
}

/** Collects the shop's money. `time` counts the collections. */
export class MarketGetCmdC extends Saved {
    @saved(U32) @writeNotify time = 0;

    getMoney() {
        this.time++;
    }
}

export class DoubleProfitCmdC extends Saved {
    @saved(Bool) @writeNotify state = false;

    trigger() {
        this.state = !this.state;
    }
}

interface AdGift {
    money: number;
    /** `cardID` of the card whose buffs are triggered; 0 for none. */
    buff: number;
}

export class AdvertCmdC extends Saved {
    @saved(fields<AdGift>({ money: U32, buff: U32 }))
    @writeNotify
    info?: AdGift;
}

/** Whether the log holds only the toggle of a command, without its other fields. Some logs do. */
const isToggle = (buffer: BonBuffer) => buffer.getType() === FALSE || buffer.getType() === TRUE;

export class GraduationCmdC extends Saved {
    @saved(U32) money = 0;
    @saved(Bool) @writeNotify state = false;

    changeState(money: number) {
        this.money = money;
        this.state = !this.state;
    }

    override bonDecode(buffer: BonBuffer) {
        if (!isToggle(buffer)) return super.bonDecode(buffer);
        return Object.assign(this, { money: 0, state: buffer.readBool() });
    }
}

/** Level of a flyer that can convince a parent. */
export const GOOD_FLYER = 1;

/** The player hands a flyer to a parent. */
export class FlyersEventCmdC extends Saved {
    @saved(U32) level: number | null = null;
    /** Entity id of the parent. Not restored from the log, since entity ids change with each start. */
    @saved(U32) id: number | null = null;
    @saved(Bool) @writeNotify state = false;

    notifyEvent(level: number, id: number) {
        this.level = level;
        this.id = id;
        this.state = !this.state;
    }

    override bonDecode(buffer: BonBuffer) {
        const level = isToggle(buffer) ? GOOD_FLYER : buffer.readInt();
        if (!isToggle(buffer)) buffer.readInt();
        return Object.assign(this, { level, id: null, state: buffer.readBool() });
    }
}

/** Adds `count` flyers if the player has fewer than `FLYERS_LIMIT`. */
export class FlyersGiftCmdC extends Saved {
    @saved(U32) @writeNotify count = 0;
}

interface RecruitRefresh {
    /** Type of staff. */
    type: number;
    isAd: boolean;
}

export class RefreshRecruitCmdC extends Saved {
    @saved(fields<RecruitRefresh>({ type: U32, isAd: Bool }))
    @writeNotify
    info?: RecruitRefresh;
}

/** Resets the lucky draws for a new calendar day. */
export class RefreshLuckDrawCmd extends Saved {
    @saved(Bool) @writeNotify state = true;

    refresh() {
        this.state = !this.state;
    }
}

interface BookOrder {
    unlockBookId: number | null;
    unlockBookMoney: number | null;
    name: string | null;
}

export class UnlockBookCmd extends Saved {
    @saved(fields<BookOrder>({ unlockBookId: U32, unlockBookMoney: U32, name: Str }))
    @writeNotify
    info: BookOrder = { unlockBookId: null, unlockBookMoney: null, name: null };
}

export class SpecialUnlockBookCmd extends Saved {
    @saved(fields<BookOrder>({ unlockBookId: U32, unlockBookMoney: U32, name: Str }))
    @writeNotify
    info: BookOrder = { unlockBookId: null, unlockBookMoney: null, name: null };
}

interface InternetPrize {
    /** Name of the teacher who gains `exp`; empty for none. */
    teacher: string;
    exp: number;
    /** How many students come to the school. */
    students: number;
}

/** Result of a game in the internet café. The game itself isn't logged. */
export class InternetPrizeCmdC extends Saved {
    @saved(fields<InternetPrize>({ teacher: Str, exp: U32, students: U32 }))
    @writeNotify
    info?: InternetPrize;
}

interface Purse {
    add: number;
    cost: number;
    /** Money in the shop's till. */
    till: number;
}

/** Money of the school. Logged by `logMoney()`, not given by the player, so that a replay has the same amounts. */
export class PurseCmdC extends Saved {
    @saved(fields<Purse>({ add: U32, cost: U32, till: U32 }))
    @writeNotify
    info?: Purse;
}

interface Learned {
    total: number;
    schoolTotal: number;
}

/** Knowledge of the school. Logged like `PurseCmdC`, since students may miss lessons in a replay. */
export class LearnedCmdC extends Saved {
    @saved(fields<Learned>({ total: U32, schoolTotal: U32 }))
    @writeNotify
    info?: Learned;
}

// ---- commands that aren't logged

/** Adds `num` pieces of a card to the album. `aid` is the id of the prize that the player has won. */
export class CardCmdSingle {
    @writeNotify info?: { aid: number; num: number };
}

/** Recalculates the buffs of the card with this id. */
export class BuffUpdataCmdSingle {
    @writeNotify info?: number;
}

export class BuffCmdSingle {
    info: { buffId?: number; eid?: number | null } = {};
    @writeNotify state = true;

    setInfo(buffId: number, eid?: number | null) {
        this.info = { buffId, eid };
        this.state = !this.state;
    }

    getInfo() {
        return this.info;
    }
}

/**
 * Move in the internet café's game: `state` 0 opens a card, 1 steps onto it, 2 fights it, 3 reveals the cards around
 * the teacher.
 */
export class OpenInternetCardCmdC {
    @writeNotify info?: { idx: [row: number, column: number]; state: number };
}

export class InterNetBarStateC {
    @writeNotify game_state?: 'start' | 'end';
    /** Entity id of the teacher who plays. */
    teaId?: number;
}

/** Chooses the next reward task immediately, without the usual pause. */
export class HandleTaskCmd extends Saved {
    @saved(Bool) @writeNotify state = false;

    deal() {
        this.state = !this.state;
    }
}
