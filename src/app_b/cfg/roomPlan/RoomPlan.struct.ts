import { json, record, Str, U32 } from 'zu_utils/serialization/record';

/**
 * The plan of a room. `deleteUname` is the lock model that stands in the room's place until it is built, `deblocking`
 * the price (`k` 1, `v` coins) and the room that must be built first (`k` 2, `v` its name). `nextTips` lists the locks
 * that lose their label once the room is built (`k`), and those that get one (`v`).
 */
export const RoomPlanCfg = record(
    'app_b/cfg/roomPlan/RoomPlan.RoomPlanCfg',
    { db: 'memory', primary: 'id' },
    {
        id: U32,
        pid: Str,
        uname: Str,
        playAnimationUname: Str,
        deleteUname: Str,
        effPid: Str,
        nextTips: json<{ k: string; v: string }[]>(),
        deblocking: json<({ k: 1; v: number } | { k: 2; v: string })[]>(),
        des: Str,
        title: Str,
        addQuality: Str,
        txt: Str,
    },
);
export type RoomPlanCfg = InstanceType<typeof RoomPlanCfg>;

/** The six classrooms. */
export function initAreaRoomList(): string[] {
    return [1, 2, 3, 4, 5, 6].map((n) => `school01$cla0${n}`);
}
