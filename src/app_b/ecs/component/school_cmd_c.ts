import type { BonBuffer } from 'zu_utils/serialization/bon';
import { FALSE, TRUE } from 'zu_utils/serialization/bon/tags';
import { arr, Bool, F32, Str, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { fields, Saved, saved } from './saved';

// What the player does reaches the rules through these. A write to the notifying field is the command: everything that
// it says has to be there before. The log keeps those that are `Saved`, and a start gives them once more.

export class SaveCmd extends Saved {
    @writeNotify _b = false;

    save() {
        this._b = !this._b;
    }
}

interface RoomOrder {
    /** The lock that stands in the room's place. */
    areaPrefix: string | null;
    /** The marker that was tapped, and where it stands. */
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
    /** The room. */
    areaPrefix: string;
    uname: string;
    /** How the facility shall look. */
    pid: string;
}

export class FacilitiesUnlockCmd extends Saved {
    @saved(fields<FacilityOrder>({ areaPrefix: Str, uname: Str, pid: Str }))
    @writeNotify
    info?: FacilityOrder;
}

/** Counts the draws. */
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

/** Counts how often the star skill was released. */
export class SkillCmdC extends Saved {
    @saved(U32) @writeNotify time = 0;

    releaseSkills() {
        this.time++;
    }
}

/** Counts how often the shop's money was collected. */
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
    /** 0 for none. */
    buff: number;
}

export class AdvertCmdC extends Saved {
    @saved(fields<AdGift>({ money: U32, buff: U32 }))
    @writeNotify
    info?: AdGift;
}

/** Some logs hold nothing of a command but its toggle. */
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

/** The flyer that convinces. */
export const GOOD_FLYER = 1;

/** The player hands a flyer to a parent. */
export class FlyersEventCmdC extends Saved {
    @saved(U32) level: number | null = null;
    /** The parent. Nobody has the same number after a start. */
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

/** So many flyers come on top of those that are left. */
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

/** A new day of draws. */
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
    /** The name of the teacher who was in the café. */
    teacher: string;
    exp: number;
    /** How many students come to the school. */
    students: number;
}

/** What a game in the internet café has brought. The game itself is kept nowhere. */
export class InternetPrizeCmdC extends Saved {
    @saved(fields<InternetPrize>({ teacher: Str, exp: U32, students: U32 }))
    @writeNotify
    info?: InternetPrize;
}

interface Purse {
    add: number;
    cost: number;
    /** What lies in the shop's till. */
    till: number;
}

/** What the school has. Nobody commands it: the log says it, so that a replay has as much as there was. */
export class PurseCmdC extends Saved {
    @saved(fields<Purse>({ add: U32, cost: U32, till: U32 }))
    @writeNotify
    info?: Purse;
}

interface Learned {
    total: number;
    schoolTotal: number;
}

/** What the school has learned, for the log as well: who sits in a lesson again may come too late for it. */
export class LearnedCmdC extends Saved {
    @saved(fields<Learned>({ total: U32, schoolTotal: U32 }))
    @writeNotify
    info?: Learned;
}

// ---- not kept by the log

/** A prize that isn't money. */
export class CardCmdSingle {
    @writeNotify info?: { aid: number; num: number };
}

/** The card whose buffs have to be worked out anew. */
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

/** A move in the internet café's game: `state` 0 turns a card over, 1 steps onto it, 2 fights it, 3 shows all around. */
export class OpenInternetCardCmdC {
    @writeNotify info?: { idx: [row: number, column: number]; state: number };
}

export class InterNetBarStateC {
    @writeNotify game_state?: 'start' | 'end';
    /** The teacher who plays. */
    teaId?: number;
}

/** Starts the next reward task at once. */
export class HandleTaskCmd extends Saved {
    @saved(Bool) @writeNotify state = false;

    deal() {
        this.state = !this.state;
    }
}
