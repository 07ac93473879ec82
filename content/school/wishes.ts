import { getMap } from 'app_a/util/cfg_map';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { DecorationStoreC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { getTaskCfg } from 'app_c/ecs/system/logic_util';
import type { World } from 'zu_utils/util/ecs';

/** Something to buy. */
export interface Wish {
    uname: string;
    /** Name that players see. */
    name: string;
    price: number;
    /** Attributes that the purchase raises. */
    gains: readonly { k: string; v: number }[];
    /** Whether the current task requires this facility. Always false for rooms. */
    isAsked: boolean;
}

const priceOf = (conditions: readonly { k: number; v: number | string }[]) =>
    Number(conditions.find(({ k }) => k === 1)?.v ?? 0);

/** Returns the rooms that can be built next, the cheapest first. */
export function findRooms(world: World): Wish[] {
    const built = world.single(DecorationStoreC).getUnlockList();
    return [...getMap(RoomPlanCfg)!.values()]
        .filter(({ uname }) => !built.includes(uname))
        .filter(({ deblocking }) => deblocking.every(({ k, v }) => k === 1 || built.includes(v)))
        .map(({ uname, title, deblocking }) => ({
            uname,
            name: title,
            price: priceOf(deblocking),
            gains: [],
            isAsked: false,
        }))
        .sort((a, b) => a.price - b.price);
}

/** Returns the next level of every facility in the rooms that are built. */
export function findFacilities(world: World): Wish[] {
    const { unlockList, decorationLevel } = world.single(DecorationStoreC).info;
    const built = new Set(unlockList);
    const task = getTaskCfg(world.single(TaskStoreC).getCurrentTask());
    const isAsked = (uname: string, level: number) =>
        !!task?.condition.some(({ k, v, l = 1 }) =>
            k === 1 ? v === uname && level <= l : k === 3 && level === 1 && new RegExp(String(v)).test(uname),
        );
    return [...getMap(FacilitiesCfg)!.values()]
        .filter(({ room, uname, level }) => built.has(room) && (decorationLevel.get(uname) ?? 0) + 1 === level)
        .map(({ uname, name, level, condition, attribute }) => ({
            uname,
            name,
            price: priceOf(condition),
            gains: attribute,
            isAsked: isAsked(uname, level),
        }));
}
