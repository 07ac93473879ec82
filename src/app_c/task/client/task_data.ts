import { getMap, type Rows } from 'app_a/util/cfg_map';
import type { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import type { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import type { Decoration, FlyersC } from 'app_b/ecs/component/school_store_c';
import { checkNpcBindClassroom } from 'app_b/utils/npc_fun_tool';
import { TaskCfg, type TaskCondition } from 'app_c/cfg/task/task.struct';

let tasks: Rows<TaskCfg> | undefined;

/** All tasks by their ids. */
export function getTaskCfg() {
    if (!tasks?.size) tasks = getMap(TaskCfg);
    return tasks;
}

interface School {
    decoration: Decoration;
    npc: NpcStoreC;
    classBind: ClassroomBindStoreC;
    flyers: FlyersC;
}

type Progress = [now: number, total: number];
type Count = (school: School, task: TaskCfg, first: TaskCondition) => Progress;

const countOf = (conditions: TaskCondition[], holds: (condition: TaskCondition) => boolean): Progress => [
    conditions.filter(holds).length,
    conditions.length,
];

/** With `x` only the last `x` of `v` are this task's. */
const lastOf = (count: number, { v, x }: TaskCondition): Progress =>
    x ? [x - (Number(v) - count), x] : [count, Number(v)];

const COUNTS: Record<number, Count> = {
    1: ({ decoration: { unlockList, decorationLevel } }, { condition }) =>
        countOf(condition, ({ v, l = 1 }) => {
            const name = v as string;
            return unlockList.includes(name) && (decorationLevel.get(name) ?? 0) >= l;
        }),
    2: ({ npc }, { npcType }, first) => lastOf(npc.npcNum.get(npcType)?.length ?? 0, first),
    3({ decoration }, _task, { v, x = 0 }) {
        const name = new RegExp(v as string);
        return [decoration.unlockList.filter((uname) => name.test(uname)).length, x];
    },
    4: ({ classBind }, { condition }) =>
        countOf(condition, ({ v, s }) => checkNpcBindClassroom(v as string, classBind.dirty, (s as 'Math') || null)),
    5: ({ flyers }, _task, first) => lastOf(flyers.recruitNum, first),
};

/** How far a task is done. Its first condition says what is counted. */
export function countProgress(task: TaskCfg, school: School): Progress {
    const [first] = task.condition;
    return (first && COUNTS[first.k]?.(school, task, first)) ?? [0, 0];
}
