import { roomPlans, sideOf } from 'content/rooms/all';
import type { Door, RoomPlan } from 'content/rooms/form';
import { isFacility, pidOf } from './pieces';
import { type Attributes, type Node, type Prefab, prefab } from './rows';

const facing = { south: 0, east: 90, north: 180, west: -90 };

const doorNode = ({ name, at, width }: Door, { outline }: RoomPlan): Node => ({
    name,
    pid: width === 1 ? 'p_door' : 'p_gate',
    at: [at[0], 0, at[1]],
    turn: facing[sideOf({ name, at, width, leaf: true }, outline) ?? 'south'],
});

function facilityNodes({ pieces }: RoomPlan): Node[] {
    let place = 0;
    return pieces.map((piece) => {
        const attributes: Attributes = {
            ...(piece.comes !== 'fixed' && { close: piece.comes === 'room' ? '2' : '1' }),
            ...(isFacility(piece) && { isDecoration: String(++place) }),
            ...(piece.first && { default: '1' }),
        };
        const at: Node['at'] = [piece.at[0], piece.y, piece.at[1]];
        return { name: piece.name, pid: pidOf(piece), at, turn: piece.turn, attributes };
    });
}

/** Provides the scale of the effect for a new room. The effect reaches to the room's west and north sides. */
const unlockScale = ({ outline: [west, north] }: RoomPlan): Node => ({
    name: 'levelup',
    scale: [-west, 1, -north],
    attributes: { levelup: '1' },
});

function roomPrefab(plan: RoomPlan): Prefab {
    const { id, doors, recruitTip, light, lockSign } = plan;
    const isClassroom = id.startsWith('cla');
    return prefab(id, isClassroom ? { close: '1' } : {}, [
        { name: `${id}wall`, pid: `${id}wall` },
        ...doors.filter(({ leaf }) => leaf).map((door) => doorNode(door, plan)),
        ...facilityNodes(plan),
        ...(light ? [{ name: `${id}_light`, pid: `p_${id}_light` }] : []),
        ...(recruitTip ? [{ name: 'eff_tishi', at: recruitTip, attributes: { recruit: '1' } }] : []),
        ...(lockSign ? [unlockScale(plan)] : []),
    ]);
}

/** The model of a night light reaches from -1 to 0 in x and z. The prefab scales it to the size of the room. */
function lightPrefab({ id, light, outline: [west, north, east, south] }: RoomPlan): Prefab {
    const scale: Node['scale'] = [east - west, 1, south - north];
    return prefab(`p_${id}_light`, {}, [{ name: light!, pid: light, at: [east, 0, south], scale }]);
}

/** The game shows an effect at the child with the attribute `effects`. The name of the child is that of the effect. */
function lockPrefab({ id, lockSign }: RoomPlan): Prefab {
    const [x, z] = lockSign!;
    return prefab(`p_${id}_lock`, { effects: '1' }, [
        { name: `${id}_plot`, pid: `${id}_plot` },
        { name: 'eff_tips01', at: [x, 0, z], attributes: { effects: '1' } },
    ]);
}

export const allRoomPrefabs = (): Prefab[] => [
    ...roomPlans.map(roomPrefab),
    ...roomPlans.filter(({ light }) => light).map(lightPrefab),
    ...roomPlans.filter(({ lockSign }) => lockSign).map(lockPrefab),
];
