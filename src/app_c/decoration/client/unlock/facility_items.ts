import { floatOperation } from 'app_a/util/tool';
import type { Decoration } from 'app_b/ecs/component/school_store_c';
import {
    getDecorationUnlockCondition,
    getRoomPlanUnlockFacilities,
    judgeDecorationUnlockCondition,
} from 'app_b/utils/school_decoration_tool';
import type { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';

// Computes what the page of a room shows.

export const MAX_LEVEL = 3;

/** A part of the room's prefab that can be built. */
export interface Piece {
    nodeName: string;
    pid: string;
}

export interface Facility extends Piece {
    uname: string;
    /** Whether the facility is not built yet. */
    lock: boolean;
    /** Level 1 to 3; also 1 before the facility is built. */
    level: number;
    pidShow: string;
    name: string;
    dec: string;
    photoFacilities: string;
    /** Whether the player can pay for the next level; true after the last level. */
    isUnlock: boolean;
}

/** Amount of one attribute that a facility or a whole room gives, and the amount that the next level would add. */
export interface Addition {
    title: string;
    img: string;
    state: string;
    num: number;
    nextlevel: number;
}

const KINDS: Record<string, [title: string, img: string]> = {
    tuition: ['学费', 'tb_money'],
    stuSubsidy: ['学生补贴', 'tb_money'],
    regTime: ['入学办理时间', 'zytb_time_tb'],
    cookTime: ['做饭时间', 'zytb_time_tb'],
    eatTime: ['吃饭时间', 'zytb_time_tb'],
    finish: ['毕业补贴', 'tb_money'],
    extra: ['额外收益', 'tb_money'],
    storageLimit: ['存钱罐容量', 'tb_money'],
    mood: ['情绪', 'tb_money'],
    consumer: ['食堂吃饭钱', 'tb_money'],
};

type Rows = readonly FacilitiesCfg[];
type Named = Pick<Facility, 'pid' | 'uname'>;

/** Whether a row applies to a facility. A row without `uname` applies to all facilities with its `pid`. */
const isFor = (row: FacilitiesCfg, { pid, uname }: Named) => row.pid === pid && (!row.uname || row.uname === uname);

const rowOf = (rows: Rows, piece: Named, level: number) => rows.find((row) => row.level === level && isFor(row, piece));

/** Returns the row of the next level to buy; undefined after the last level. */
export const nextRowOf = (rows: Rows, facility: Facility) =>
    rowOf(rows, facility, facility.lock ? 1 : facility.level + 1);

export function facilitiesOf(pieces: readonly Piece[], room: string, rows: Rows, info: Decoration): Facility[] {
    return pieces.map(({ nodeName, pid }) => {
        const uname = `${room}$${nodeName}`;
        const built = info.nodeTree.get(uname);
        const level = (built && info.decorationLevel.get(uname)) || 1;
        const row = rowOf(rows, { pid, uname }, level);
        const facility = {
            ...{ nodeName, pid, uname, level, lock: !built, isUnlock: false },
            ...{ name: row?.name ?? '', dec: row?.dec ?? '', photoFacilities: row?.photoFacilities ?? '' },
            pidShow: built ?? row?.pidShow ?? pid,
        };
        const conditions = getDecorationUnlockCondition(nextRowOf(rows, facility));
        facility.isUnlock = judgeDecorationUnlockCondition(conditions).can;
        return facility;
    });
}

class Additions {
    private readonly kinds = new Map<string, Addition>();

    add({ attribute }: FacilitiesCfg, field: 'num' | 'nextlevel') {
        for (const { k, v } of attribute) {
            if (!v || !KINDS[k]) continue;
            const [title, img] = KINDS[k];
            const kind = this.kinds.get(k) ?? { title, img, state: k, num: 0, nextlevel: 0 };
            kind[field] = floatOperation(kind[field], v, 'add');
            this.kinds.set(k, kind);
        }
    }

    get list() {
        return [...this.kinds.values()];
    }
}

/** Returns what all built facilities of the room give. */
export function additionsOfRoom(rows: Rows, info: Decoration): Addition[] {
    const additions = new Additions();
    for (const row of getRoomPlanUnlockFacilities(rows, info)) additions.add(row, 'num');
    return additions.list;
}

/** Returns what one facility gives, and what its next level would add. */
export function additionsOf(facility: Facility | undefined, rows: Rows, info: Decoration): Addition[] {
    if (!facility) return [];
    const additions = new Additions();
    for (const row of getRoomPlanUnlockFacilities(rows, info)) if (isFor(row, facility)) additions.add(row, 'num');
    const next = nextRowOf(rows, facility);
    if (next) additions.add(next, 'nextlevel');
    return additions.list;
}

/** Returns how much of the room is built, in percent. */
export function completionOf(facilities: readonly Facility[], rows: Rows): number {
    const all = rows.filter(({ level }) => level <= MAX_LEVEL).length;
    const built = facilities.reduce((sum, { lock, level }) => sum + (lock ? 0 : level), 0);
    return all === 0 ? 0 : Math.round((1000 * built) / all) / 10;
}
