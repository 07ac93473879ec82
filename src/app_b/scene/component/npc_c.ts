import { Store, saved } from 'app_b/ecs/component/saved';
import { Bool, map, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';

/** Whether the special character of a card has come to the school, by card id. */
export class SpecialNpcC extends Store {
    @saved(map(U32, Bool)) info = new Map<number, boolean>();
    newData?: number;
    @writeNotify state = true;

    setSpecialNpc(cardId: number, mark: boolean) {
        this.info.set(cardId, mark);
        this.newData = cardId;
        this.state = !this.state;
    }

    getSpecialNpc(cardId: number): boolean | undefined {
        return this.info.get(cardId);
    }
}

/** The patrol's next classroom, counted from 0. */
export class NpcPatrolNum {
    patrolNum = 0;

    set(room: number) {
        this.patrolNum = room;
    }

    getPaNum() {
        return this.patrolNum;
    }
}
