import { NpcType } from 'app_b/constant/npc_con';
import { pickByLife, schoolDice } from 'app_b/utils/dice_tool';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';

/** Position and first behaviour of a new character. */
export interface Arrival {
    position: readonly number[];
    behavior: string | null;
}

/** Default position of new characters, beside the bus shelter. */
const STREET = [51, 0, 30];
const COUNTER = [32, 0, 21];
const OFFICE = [21, 0, -16];
const KITCHEN = [
    [-1, 0, -2.5],
    [1, 0, -2.5],
    [3, 0, -2.5],
];

/** The students of the first guide start near the gate, since the guide shows them immediately. */
const GUIDED: Record<string, readonly number[]> = {
    school01$p_mod_student011: [22, 0, 30],
    school01$p_mod_student022: [16, 0, 30],
};
/** The parent who receives the player's first flyer. */
const GUIDED_PARENT = 'school01$p_mod_teacher0210000000';

const WALKABLE = 1;
const pavement = (side: 'leftPoint' | 'rightPoint') =>
    (HexUtil.getMGrid()?.searchWithKeyValue('typeId', side) ?? []).filter(({ cellType }) => cellType === WALKABLE);

/** Parents pass the school from one side to the other. */
function passBy(uname: string): Partial<Arrival> {
    if (uname === GUIDED_PARENT) return { position: pavement('leftPoint')[0]?.position, behavior: 'go_right' };
    const fromLeft = schoolDice().life.nextInt(1, 100) > 50;
    const points = pavement(fromLeft ? 'leftPoint' : 'rightPoint');
    if (points.length === 0) return {};
    return { position: pickByLife(points).position, behavior: fromLeft ? 'go_right' : 'go_left' };
}

interface Newcomer {
    type: number;
    idx: number;
    uname: string;
    behavior: string | null;
    isNewbie: boolean;
}

const ARRIVALS: Record<number, (newcomer: Newcomer) => Partial<Arrival>> = {
    [NpcType.stu]: ({ uname, isNewbie }) => (isNewbie && GUIDED[uname] ? { position: GUIDED[uname] } : {}),
    [NpcType.fin]: () => ({ position: COUNTER }),
    [NpcType.tea]: () => ({ position: OFFICE }),
    [NpcType.che]: ({ idx, isNewbie, behavior }) => ({
        position: KITCHEN[Math.min(idx, KITCHEN.length) - 1],
        behavior: idx === 1 && isNewbie ? 'go_cook_dinner' : behavior,
    }),
    [NpcType.par]: ({ uname }) => passBy(uname),
};

export function findArrival(newcomer: Newcomer): Arrival {
    const { position = STREET, behavior = newcomer.behavior } = ARRIVALS[newcomer.type]?.(newcomer) ?? {};
    return { position: [position[0], 0, position[2]], behavior };
}
