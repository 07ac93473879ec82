import { json, record, Str, U32 } from 'zu_utils/serialization/record';

/**
 * One thing that a task asks for. k 1: `v` is built up to level `l`; k 2: `v` characters of the task's `npcType`;
 * k 3: `x` unlocked names match the pattern `v`; k 4: the post `s` of classroom `v` is held; k 5: `v` flyers given out.
 */
export interface TaskCondition {
    k: number;
    v: string | number;
    l?: number;
    x?: number;
    s?: string;
}

/** The chain of tasks: `next` 0 ends it. An award of k 1 is coins, of k 2 diamonds. */
export const TaskCfg = record(
    'app_c/cfg/task/task.TaskCfg',
    { db: 'memory', primary: 'id' },
    {
        id: U32,
        name: Str,
        describe: Str,
        condition: json<TaskCondition[]>(),
        interactType: Str,
        npcType: U32,
        cost: U32,
        awards: json<{ k: number; v: number }[]>(),
        next: U32,
        target: Str,
    },
);
export type TaskCfg = InstanceType<typeof TaskCfg>;
