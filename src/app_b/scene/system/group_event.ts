import { InteractType } from 'app_b/constant/behavior_con';
import type { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { FilterAppointNpc } from 'app_b/utils/npc_fun_tool';
import type { HexCell } from 'zu_common/hexmapruntime/hexcell';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import type { Rand } from 'zu_utils/math/rand';
import type { Multi } from 'zu_utils/util/ecs';

/**
 * Something that happens to one or more students, such as an injury. It begins with the behaviour state `eventType`.
 */
export abstract class BasisEvent {
    constructor(readonly eventType: string) {}

    /** Whether a student in this behaviour state still takes part in the event. */
    continuesIn(state: string | null | undefined): boolean {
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

/** Behaviour state of students who have met for an event. */
export const TOGETHER = 'group_event_time';

/** Event of several students, who first walk to a meeting place. */
export class GroupEvent extends BasisEvent {
    /** Students who have arrived. */
    readonly arriveList: number[] = [];

    constructor(
        eventType: string,
        readonly waitList: readonly number[],
        /** Terrain id of the cell where the first student waits. */
        readonly placeIndex: number,
    ) {
        super(eventType);
    }

    override continuesIn(state: string | null | undefined): boolean {
        return state === TOGETHER || super.continuesIn(state);
    }
}

/** Value of the grid cells' `event` attribute, by type of event. */
const PLACES: Record<string, string> = { [InteractType.FIGHT]: 'fight', [InteractType.LOVE]: 'love' };
const WALKABLE = 1;

/** Returns the cells where students can meet, by type of event. */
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

/** Returns a boy and a girl for a love event. The list is empty for other events, and if there is no such pair. */
export function choosePair(type: string, students: number[], freeData: Multi<NpcFreeDataC>, dice: Rand): number[] {
    if (type !== InteractType.LOVE) return [];
    const pair = ['man', 'woman'].map((gender) =>
        draw(dice, FilterAppointNpc.screenAppointGenderNpc(students, gender, freeData)),
    );
    return pair.every((eid) => eid !== undefined) ? (pair as number[]) : [];
}

/** The second attribute is the same for the two cells of a meeting place. */
const pairOf = ({ attrValues }: HexCell) => attrValues[1];

/** Returns the two cells of a random meeting place, or an empty list. */
export function chooseMeetingPlace(places: readonly HexCell[], dice: Rand): HexCell[] {
    const first = draw(dice, places);
    const second = first && places.find((cell) => cell !== first && pairOf(cell) === pairOf(first));
    return second ? [first, second] : [];
}
