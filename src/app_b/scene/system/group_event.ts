import { InteractType } from 'app_b/constant/behavior_con';
import type { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { FilterAppointNpc } from 'app_b/utils/npc_fun_tool';
import type { HexCell } from 'zu_common/hexmapruntime/hexcell';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import type { Rand } from 'zu_utils/math/rand';
import type { Multi } from 'zu_utils/util/ecs';

/** What has befallen somebody, who is in a state of the same name meanwhile. */
export abstract class BasisEvent {
    constructor(readonly eventType: string) {}

    /** A bell or a guard may have ended it. */
    goesOn(state: string | null | undefined): boolean {
        return state === this.eventType;
    }
}

export class SingleEvent extends BasisEvent {
    constructor(
        eventType: string,
        readonly target: number,
    ) {
        super(eventType);
    }
}

/** The state of those who have met. */
export const TOGETHER = 'group_event_time';

/** Several students meet at a place, and only then it begins. */
export class GroupEvent extends BasisEvent {
    /** Who is there already. */
    readonly arriveList: number[] = [];

    constructor(
        eventType: string,
        readonly waitList: readonly number[],
        /** The place of the first of them. */
        readonly placeIndex: number,
    ) {
        super(eventType);
    }

    override goesOn(state: string | null | undefined): boolean {
        return state === TOGETHER || super.goesOn(state);
    }
}

/** What the grid calls the places of an event. */
const PLACES: Record<string, string> = { [InteractType.FIGHT]: 'fight', [InteractType.LOVE]: 'love' };
const WALKABLE = 1;

/** Where students meet, by the type of their event. */
export const findMeetingPlaces = (): Map<string, HexCell[]> =>
    new Map(
        Object.entries(PLACES).map(([type, name]) => [
            type,
            (HexUtil.getMGrid()?.searchWithKeyValue('event', name) ?? []).filter(
                ({ cellType }) => cellType === WALKABLE,
            ),
        ]),
    );

const draw = <T>(dice: Rand, choices: readonly T[]): T | undefined =>
    choices.length > 0 ? choices[dice.nextInt(0, choices.length - 1)] : undefined;

/** Who falls in love: a boy and a girl. Nobody is chosen to fight. */
export function choosePair(type: string, students: number[], freeData: Multi<NpcFreeDataC>, dice: Rand): number[] {
    if (type !== InteractType.LOVE) return [];
    const pair = ['man', 'woman'].map((gender) =>
        draw(dice, FilterAppointNpc.screenAppointGenderNpc(students, gender, freeData)),
    );
    return pair.every((eid) => eid !== undefined) ? (pair as number[]) : [];
}

/** Cells that belong together have the same second attribute. */
const pairOf = ({ attrValues }: HexCell) => attrValues[1];

/** One of the places, and the one beside it. */
export function chooseMeetingPlace(places: readonly HexCell[], dice: Rand): HexCell[] {
    const first = draw(dice, places);
    const second = first && places.find((cell) => cell !== first && pairOf(cell) === pairOf(first));
    return second ? [first, second] : [];
}
