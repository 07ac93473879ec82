import { area_hit_cfg } from 'app_b/cfg/area_mesh_hit/area_mesh_hit.struct';
import { init_decoration } from 'app_b/cfg/basics/basics.struct';
import { CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { school_levelCfg, TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { DecPropTypeCfg } from 'app_c/cfg/decPropType/DecPropType.struct';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { lotteryGeneralRewardCfg, lotteryRewardCfg } from 'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.struct';
import { TaskCfg } from 'app_c/cfg/task/task.struct';
import type { Check, School } from './school';

const priceOf = ({ condition }: FacilitiesCfg) => condition.find(({ k }) => k === 1)?.v ?? 0;

function rowsByPiece(school: School): Map<string, FacilitiesCfg[]> {
    const pieces = new Map<string, FacilitiesCfg[]>();
    for (const row of school.rowsOf(FacilitiesCfg) as FacilitiesCfg[]) {
        pieces.set(row.uname, [...(pieces.get(row.uname) ?? []), row]);
    }
    return pieces;
}

export const facilitiesCanGrow: Check = function* (school) {
    const props = new Set(school.rowsOf(DecPropTypeCfg).map(({ prop }) => prop));
    const pieces = rowsByPiece(school);
    for (const { uname, pid, placed } of school.nodes.values()) {
        if (placed.isDecoration && !pieces.has(uname))
            yield `FacilitiesCfg: "${uname}" can be upgraded but has no rows`;
        if (!placed.isDecoration || !pieces.has(uname)) continue;
        for (const [i, row] of pieces.get(uname)!.entries()) {
            const where = `FacilitiesCfg ${row.id} (${uname}, level ${row.level})`;
            if (row.level !== i + 1) yield `${where}: the levels must run 1, 2, 3`;
            if (row.pid !== pid) yield `${where}: the room places it as "${pid}", not "${row.pid}"`;
            if (row.pidShow !== (i === 0 ? pid : `${pid}_${i + 1}`))
                yield `${where}: pidShow must be the pid and its level`;
            if (pid.startsWith('p_') && !school.prefab(row.pidShow))
                yield `${where}: there is no prefab "${row.pidShow}"`;
            const before = pieces.get(uname)![i - 1];
            if (before && priceOf(row) <= priceOf(before)) {
                yield `${where}: costs ${priceOf(row)}; it must cost more than the ${priceOf(before)} of the level before`;
            }
            for (const { k } of row.attribute) if (!props.has(k)) yield `${where}: DecPropTypeCfg has no "${k}"`;
        }
    }
};

export const schoolCanBeCompleted: Check = function* (school) {
    const start = school.rowsOf(init_decoration).filter(({ lockList }) => lockList);
    const standing = new Set(start.map(({ uname }) => uname));
    const rooms = school.rowsOf(RoomPlanCfg);
    const toUnlock = rooms.filter(({ uname }) => !standing.has(uname)).length;
    const startPieces = start.filter(({ uname }) => uname.split('$').length === 3).length;
    const steps = school.rowsOf(FacilitiesCfg).length + toUnlock - startPieces;
    if (steps !== TOTAL_COM_NUM)
        yield `A school is complete after ${TOTAL_COM_NUM} steps; the rooms and pieces give ${steps}, and src/app_b/cfg/school_level/level.struct.ts must say so`;

    const built = new Set(standing);
    for (let before = -1; before < built.size; ) {
        before = built.size;
        for (const { uname, deblocking } of rooms) {
            if (deblocking.every((need) => need.k !== 2 || built.has(need.v))) built.add(uname);
        }
    }
    for (const { id, uname } of rooms)
        if (!built.has(uname)) yield `RoomPlanCfg ${id}: "${uname}" requires a room that requires this one`;

    const levels = school.rowsOf(school_levelCfg);
    for (const [i, level] of levels.entries()) {
        const before = levels[i - 1];
        if (before && (level.bulidCompletion <= before.bulidCompletion || level.achievement <= before.achievement)) {
            yield `school_levelCfg ${level.id}: both numbers must be higher than those of level ${before.id}`;
        }
        if (level.bulidCompletion >= 100) yield `school_levelCfg ${level.id}: no school gets above 100 %`;
    }
};

/**
 * Checks that each room in `area_hit_cfg` has exactly one piece marked `default`: the camera looks at it when a tap
 * opens the close view of the room.
 */
export const roomViewsOpen: Check = function* (school) {
    for (const { id, perUname } of school.rowsOf(area_hit_cfg)) {
        const first = [...school.nodes.values()].filter(
            ({ uname, placed }) => placed.default === '1' && uname.startsWith(`${perUname}$`),
        );
        if (first.length !== 1)
            yield `area_hit_cfg ${id}: "${perUname}" needs exactly one piece with "default"; it has ${first.length}`;
    }
};

export const cardsWork: Check = function* (school) {
    const cards = school.rowsOf(CardCfg);
    const owners = new Map<number, number>();
    for (const { id, cardID } of cards) {
        const number = id > 9999 ? Math.floor(id / 10) : id;
        const owner = owners.get(cardID) ?? number;
        if (owner !== number)
            yield `CardCfg ${id}: cardID ${cardID} belongs to card ${owner}; they would replace each other's effect`;
        owners.set(cardID, owner);
    }
    const levels = school.rowsOf(CardLevelCfg).length;
    for (const { id, aid } of [...school.rowsOf(lotteryGeneralRewardCfg), ...school.rowsOf(lotteryRewardCfg)]) {
        if (aid < 10_000) continue;
        for (let level = 1; level <= levels; level++) {
            const card = aid - 10_000 + level;
            if (!cards.some((row) => row.id === card))
                yield `Lottery prize ${id}: the card ${aid - 10_000} has no row ${card}`;
        }
    }
};

/** Maximum number of characters of a book's title that the shelf shows. */
const MAX_TITLE_LENGTH = 6;

export const booksCanBeRead: Check = function* (school) {
    const [first] = school.rowsOf(library_booksCfg);
    for (const { id, name, shelf_level } of school.rowsOf(library_booksCfg)) {
        const shelf = `school01$lib01$lib01_shujia0${shelf_level}`;
        if (!school.nodes.has(shelf)) yield `library_booksCfg ${id} (${name}): there is no shelf ${shelf_level}`;
        if (name.length > MAX_TITLE_LENGTH)
            yield `library_booksCfg ${id} (${name}): the shelf shows only ${MAX_TITLE_LENGTH} characters of a title`;
    }
    const shelf = first && school.nodes.get(`school01$lib01$lib01_shujia0${first.shelf_level}`);
    if (shelf && shelf.placed.close !== '2') {
        yield `library_booksCfg ${first!.id}: the first book must stand on a shelf that comes with the library, or its guide stops`;
    }
};

export const tasksEnd: Check = function* (school) {
    const rows = school.rowsOf(TaskCfg);
    const next = new Map(rows.map((row) => [row.id, row.next]));
    const done = new Set<number>();
    for (let id = 1; id !== 0; id = next.get(id)!) {
        if (!next.has(id)) return yield `TaskCfg: the chain leads to task ${id}, which doesn't exist`;
        if (done.has(id)) return yield `TaskCfg: the chain comes back to task ${id}`;
        done.add(id);
    }
    // Tasks whose id has changed also keep a row under the old id, for saved games.
    const names = new Set(rows.flatMap(({ id, name }) => (done.has(id) ? name : [])));
    for (const { id, name } of rows) if (!names.has(name)) yield `TaskCfg ${id}: no task leads to it`;
};
