import { save_con } from 'app_a/cmd/data_con';
import { floatOperation } from 'app_a/util/tool';
import { isRegularFlag } from 'app_b/cfg/basics/basics.struct';
import type { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { BeforeCondType, FACILITIES_ATTRIBUTE_TYPE } from 'app_b/constant/decoration_con';
import type { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { CurrencyStoreC, type Decoration, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import type { EconomyInfo, Income } from 'app_b/scene/component/school_c';
import { setNpcTotalSalary } from 'app_b/utils/wages';
import type { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { getAllFacilitiesCfg, getDecPropTypeCfg } from 'app_c/ecs/system/logic_util';
import type { NodeLib, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_b/utils/school_decoration_tool';

type FacilityRows = readonly FacilitiesCfg[];

const allRows = (): FacilityRows => [...getAllFacilitiesCfg().values()];
const add = (a: number, b: number, digits?: number) => floatOperation(a, b, 'add', digits);

// ---- conditions for unlocking a room

export interface RoomCondition {
    can: boolean;
    des: string;
    condType: number;
    value: number | string;
}

export function getAreaUnlockBeforeCond(
    plan: RoomPlanCfg | undefined,
    decoration: DecorationStoreC,
    currency: CurrencyStoreC,
): Map<number, RoomCondition> {
    const conditions = new Map<number, RoomCondition>();
    if (!plan && ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('无效条件配置');
    for (const { k, v } of plan?.deblocking ?? []) {
        if (k === BeforeCondType.gold) {
            conditions.set(k, { can: currency.canPay(v as number), des: '金币消耗', condType: k, value: v });
        } else if (k === BeforeCondType.room) {
            const can = decoration.getUnlockList().includes(v as string);
            conditions.set(k, { can, des: '前置区域', condType: k, value: v });
        }
    }
    return conditions;
}

export const judgeAreaUnlockCondition = (conditions: ReadonlyMap<number, RoomCondition>) =>
    [...conditions.values()].every(({ can }) => can);

const BUILD_TIME = 5;

/** Returns the building time that players see, in seconds. */
export const getAreaUnlockPostposition = (_plan?: RoomPlanCfg) => BUILD_TIME;

// ---- effects of unlocking a room

export interface RoomUnlock {
    /** Signs to remove (keys) and signs to add (values, '' for none). */
    tips: Map<string, string>;
    /** Prefab ids of the pieces that come with the room, by their names. */
    next: Map<string, string>;
    /** Table rows of the pieces in `next`. `profit` is what they add to the incomes. */
    rows: FacilitiesCfg[];
    profit: Map<string, number>;
}

export function unlockAreaRoom(uname: string, plan: RoomPlanCfg, lib: NodeLib): RoomUnlock {
    const pieces = lib.getPreferbPnodeCfgByPid(plan.pid)?.getSubNodesByAttr('close', '2') ?? [];
    const next = new Map(pieces.map(({ nodeName, pid }) => [`${uname}$${nodeName}`, pid]));
    const all = allRows();
    const rows = [...next]
        .map(([piece, pid]) => getRoomDesignatedGrade(all, 1, pid, uname, piece))
        .filter((row) => row !== undefined);
    const tips = new Map((plan.nextTips ?? []).map(({ k, v }) => [k, v]));
    return { tips, next, rows, profit: getDecorationListAttribute(rows) };
}

const DEFAULT_POSITION = [30, 0, -19];

/** Returns position and scale of the effect that celebrates a finished room. */
export function getUnlockAreaRoomEffectInfo(lib: NodeLib, tree: SceneNodeTree, pid: string, uname: string) {
    const [marked] = lib.getPreferbPnodeCfgByPid(pid)?.getSubNodesByAttr('levelup') ?? [];
    return {
        pos: tree.getPreferObjByName(uname)?.transformInfo.position ?? DEFAULT_POSITION,
        scl: marked?.scl ?? null,
    };
}

// ---- facilities

/** Splits a facility's name into its room and its name within the room. Returns null unless `uname` has three parts. */
export function decomposeUname(uname: string): { parent: string; uname: string; nodeName: string } | null {
    const parts = uname.split('$');
    return parts.length === 3 ? { parent: `${parts[0]}$${parts[1]}`, uname, nodeName: parts[2] } : null;
}

/** Finds the row of a facility at a grade. Rows with a `uname` apply to that piece only. */
export const getRoomDesignatedGrade = (
    rows: FacilityRows,
    grade: number,
    pidShow: string,
    room: string,
    uname: string,
): FacilitiesCfg | undefined =>
    rows.find(
        (row) =>
            row.pidShow === pidShow && row.level === grade && row.room === room && (!row.uname || row.uname === uname),
    );

export const getFacilityName = (rows: FacilityRows, pidShow: string) =>
    rows.find((row) => row.pidShow === pidShow)?.name ?? '';

export interface FacilityCondition {
    tex: string | null;
    num: number;
    type: number;
}

const MONEY = 1;
const CONDITION_NAMES: Record<number, string> = { [MONEY]: '金钱', 2: '许可证' };

export const getDecorationUnlockCondition = (row: FacilitiesCfg | undefined): Map<number, FacilityCondition> =>
    new Map((row?.condition ?? []).map(({ k, v }) => [k, { tex: CONDITION_NAMES[k] ?? null, num: v, type: k }]));

/** Checks the price. Licences aren't required. */
export function judgeDecorationUnlockCondition(conditions: ReadonlyMap<number, FacilityCondition>) {
    const price = conditions.get(MONEY)?.num ?? 0;
    const can = save_con.world?.single(CurrencyStoreC).canPay(price) ?? price === 0;
    return { can, des: can ? '' : '金币不足' };
}

/** Adds up the attributes of one kind, such as income. Returns the sums by attribute. */
export function getDecorationListAttribute(
    rows: FacilityRows,
    kind: number = FACILITIES_ATTRIBUTE_TYPE.income,
): Map<string, number> {
    const kinds = getDecPropTypeCfg();
    const sums = new Map<string, number>();
    for (const { attribute } of rows) {
        for (const { k, v } of attribute) {
            if (v && kinds?.get(k)?.propT === kind) sums.set(k, add(sums.get(k) ?? 0, v));
        }
    }
    return sums;
}

export const getRoomPlanFacilities = (room: string, rows = allRows()) => rows.filter((row) => row.room === room);

function groupByRoom(rows: FacilityRows): Map<string, FacilitiesCfg[]> {
    const rooms = new Map<string, FacilitiesCfg[]>();
    for (const row of rows) {
        const group = rooms.get(row.room);
        if (group) group.push(row);
        else rooms.set(row.room, [row]);
    }
    return rooms;
}

/** Returns the rows in effect: for each built facility, all levels up to its own. */
export function getRoomPlanUnlockFacilities(rows: FacilityRows, info: Decoration): FacilitiesCfg[] {
    const rooms = groupByRoom(rows);
    return [...info.decorationLevel].flatMap(([uname, level]) => {
        const room = decomposeUname(uname)?.parent;
        const pid = info.nodeTree.get(uname);
        if (!room || !pid || !info.unlockList.includes(room)) return [];
        const isBuilt = (row: FacilitiesCfg) => row.level <= level && pid.includes(row.pid);
        return (rooms.get(room) ?? []).filter((row) => isBuilt(row) && (!row.uname || row.uname === uname));
    });
}

/** Share of a room's rows that must be in effect for a `lockProcess` of 1. */
const COMPLETE_SHARE = 0.75;

export function getRoomPlanLockProcess(room: string, info: Decoration, key: string) {
    const all = getRoomPlanFacilities(room);
    const built = getRoomPlanUnlockFacilities(all, info);
    const amounts = built.flatMap(({ attribute }) => attribute.filter(({ k }) => k === key));
    return {
        lockProcess: all.length === 0 ? 0 : floatOperation(built.length, COMPLETE_SHARE * all.length, 'div', 2),
        attribute: amounts.reduce((sum, { v }) => add(sum, v, 2), 0),
    };
}

// ---- income and mood effect of the facilities

/** Returns the rows in effect, by room. */
function getRowsInEffect(): Map<string, FacilitiesCfg[]> {
    const decoration = save_con.world?.single(DecorationStoreC);
    return groupByRoom(decoration ? getRoomPlanUnlockFacilities(allRows(), decoration.info) : []);
}

const amountsOf = ({ regular, random }: Income, key: string) =>
    (isRegularFlag(key) ? regular : random) as unknown as Record<string, number>;

/** Adds amounts to an income. Kinds that the income doesn't have are ignored. */
export function addAmounts(income: Income, amounts: ReadonlyMap<string, number>) {
    for (const [key, amount] of amounts) {
        const kinds = amountsOf(income, key);
        if (key in kinds) kinds[key] = add(kinds[key], amount);
    }
}

/** Sets the income of each given room to that of its facilities. */
export function calculationItemEconomyInfo(rooms: Map<string, Income>): Map<string, Income> {
    for (const [room, rows] of getRowsInEffect()) {
        const income = rooms.get(room);
        if (!income) continue;
        for (const [key, amount] of getDecorationListAttribute(rows)) amountsOf(income, key)[key] = amount;
    }
    return rooms;
}

/** Computes the wages. Adds the income of the built facilities, unless `info` already contains it (`skipsIncome`). */
export function calculationAllEconomyInfo(
    info: EconomyInfo,
    decoration: DecorationStoreC,
    roster: NpcStoreC,
    skipsIncome = false,
): EconomyInfo {
    if (!skipsIncome) {
        const rows = getRoomPlanUnlockFacilities(allRows(), decoration.info);
        addAmounts(info.income, getDecorationListAttribute(rows));
    }
    info.spend.regular = setNpcTotalSalary(roster.getNpcMap());
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('当前收益数据', info);
    return info;
}

/** Sets the mood effect of each given room to that of its furniture. */
export function calculationItemMoodAccumulation(rooms: Map<string, number>): Map<string, number> {
    for (const [room, rows] of getRowsInEffect()) {
        const moods = [...getDecorationListAttribute(rows, FACILITIES_ATTRIBUTE_TYPE.mood).values()];
        if (rooms.has(room) && moods.length > 0) rooms.set(room, moods[moods.length - 1]);
    }
    return rooms;
}
