import { getMap } from 'app_a/util/cfg_map';
import { guide_unlock_priority } from 'app_b/cfg/guide_unlock/guide_unlock.struct';
import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { writeNotify } from 'zu_utils/util/ecs';

/** Id of the row with the order in which a classroom's students ask for facilities. */
const CLASSROOM = 1;

/** Returns the prefix of a classroom's furniture: rooms 1 to 3 have one, rooms 4 to 6 another. */
const buildOf = (room: string) => (Number(room['school01$cla0'.length]) <= 3 ? 'cla01' : 'cla04');

/** Returns the name of a facility in a classroom. */
export const comfortOf = (room: string, facility: string) => `${room}$${buildOf(room)}_${facility}`;

/** Sent when a student has found that a room or facility isn't built. */
export class NpcGuideUnlockCmdC {
    eid = 0;
    @writeNotify _state = false;

    set(eid: number) {
        this.eid = eid;
        this._state = !this._state;
    }

    get() {
        return this.eid;
    }
}

/** Sent when a character has finished asking for something. */
export class NpcGuideStateC {
    @writeNotify eid = 0;

    switchState(eid: number) {
        this.eid = eid;
    }
}

/** Requests a check whether a student who is about to do `behavior` lacks a facility. */
export class NpcSpecialCheckCmdC {
    reqInfo: { id: number | null; behavior: string | null } = { id: null, behavior: null };
    @writeNotify _state = false;

    reqCheck(id: number | null, behavior: string | null) {
        this.reqInfo = { id, behavior };
        this._state = !this._state;
    }

    getCheck() {
        return this.reqInfo;
    }
}

/**
 * Facilities that each classroom lacks, the most important first. Built ones stay in the list until `GuideUnlockSys`
 * checks it.
 */
export class ClassRoomPriorityListC {
    dirty = new Map<string, string[]>(
        initAreaRoomList().map((room) => [room, [...(getMap(guide_unlock_priority, CLASSROOM)?.priority ?? [])]]),
    );

    get(room: string) {
        return this.dirty.get(room);
    }

    set(room: string, priorities: string[]) {
        this.dirty.set(room, priorities);
    }
}
