import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcType } from 'app_b/constant/npc_con';
import type { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import type { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { checkNpcBindClassroom } from 'app_b/utils/npc_fun_tool';
import { byNamegetRealPre, findNpcPreNodeEffectNode } from 'app_b/utils/school_scene_tool';
import { ParticleModelManage, type TakenEffect } from './particle_model_manage';

const MARK = 'eff_tishi';
const QUARTER_TURN = [0, Math.PI / 2, 0];

const classrooms = initAreaRoomList();

/** Type of staff by room, for rooms that need one chef or clerk. */
const STAFFED: Record<string, number> = { school01$can01: NpcType.che, school01$fin01: NpcType.fin };

/** Marks of the rooms that lack staff, by room. */
const marks = new Map<string, TakenEffect>();

/** Returns the position of a room's mark: above the teacher's table, or where the room defines it. */
function findSpot(room: string): { parent: string; at?: ArrayLike<number>; turn?: number[] } {
    if (!classrooms.includes(room)) {
        return { parent: room, at: findNpcPreNodeEffectNode(byNamegetRealPre(room), MARK)?.pos };
    }
    const isTurned = classrooms.indexOf(room) > 2;
    const parent = `${room}$cla0${isTurned ? 4 : 1}_table`;
    return { parent, at: [0, 1.8, 0], turn: isTurned ? QUARTER_TURN : undefined };
}

/** Whether the room still has its mark. Upgrading the teacher's table removes it. */
const isMarked = (room: string) => marks.get(room)?.model.parentName === findSpot(room).parent;

function mark(pool: RecyclePool, room: string) {
    const { parent, at, turn } = findSpot(room);
    const node = pool.findTransformNode(parent);
    if (!node || isMarked(room)) return;
    const taken = ParticleModelManage.recoveryPoolUsedModel(
        MARK,
        node,
        at,
        null,
        'recruit',
        undefined,
        undefined,
        false,
        turn,
    );
    if (taken) marks.set(room, taken);
}

function unmark(room: string) {
    if (isMarked(room)) ParticleModelManage.recoveryPoolEndModel(MARK, marks.get(room)?.recFlag ?? 0);
    marks.delete(room);
}

/** Marks the rooms that still lack their staff. */
export const RecruitNpcManage = {
    initLoadTips(pool: RecyclePool, roster: NpcStoreC, posts: ClassroomBindStoreC) {
        const types = new Set(roster.getNpcMap().values());
        for (const room of classrooms) if (!checkNpcBindClassroom(room, posts.dirty)) mark(pool, room);
        for (const [room, type] of Object.entries(STAFFED)) if (!types.has(type)) mark(pool, room);
    },

    /** Updates the mark after a hire or a dismissal. `count` is the number of other staff of this type. */
    npcRecruit(hired: boolean, room: string, pool: RecyclePool, count: number, type: number) {
        if (type === NpcType.tea || count > 0) return;
        if (hired) unmark(room);
        else mark(pool, room);
    },

    appointLoadTips(appointed: boolean, pool: RecyclePool, classroom: string) {
        if (appointed) unmark(classroom);
        else mark(pool, classroom);
    },

    unlockLoadTips(pool: RecyclePool, room: string) {
        if (classrooms.includes(room) || room in STAFFED) mark(pool, room);
    },
};
