import { Store, saved } from 'app_b/ecs/component/saved';
import { Bool, map, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';

/** Whether the player has drawn a card that stands for a character, by card number. */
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

/** Index of the classroom that the patrol visits or walks to, among the built ones. */
export class NpcPatrolNum {
    patrolNum = 0;

    set(room: number) {
        this.patrolNum = room;
    }

    getPaNum() {
        return this.patrolNum;
    }
}
