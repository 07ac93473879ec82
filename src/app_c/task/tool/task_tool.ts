import type { ClassroomBindStoreC, ClassroomPosts } from 'app_b/ecs/component/class_store_c';
import type { Decoration, FlyersC } from 'app_b/ecs/component/school_store_c';
import { checkNpcBindClassroom } from 'app_b/utils/npc_fun_tool';
import type { TaskCfg, TaskCondition } from 'app_c/cfg/task/task.struct';
import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_c/task/tool/task_tool';

/** Where a task leads the player. */
export const TaskType = { unlock: 1, recruit: 2, fuzzy: 3, appoint: 4 } as const;

const Condition = { built: 1, people: 2, matching: 3, appointed: 4, flyers: 5 } as const;

interface School {
    decoration: Decoration;
    /** The indexes of the characters by their type. */
    people: ReadonlyMap<number, readonly number[]>;
    posts: ClassroomBindStoreC;
    flyers: FlyersC;
}

const isBuilt = ({ v, l = 1 }: TaskCondition, { unlockList, decorationLevel }: Decoration) =>
    unlockList.includes(v as string) && (decorationLevel.get(v as string) ?? 0) >= l;

const matching = (pattern: string | number, { unlockList }: Decoration) => {
    const name = new RegExp(pattern as string);
    return unlockList.filter((uname) => name.test(uname));
};

type Progress = [now: number, total: number];
type Count = (condition: TaskCondition, school: School, task: TaskCfg) => Progress;

const COUNTS: Record<number, Count> = {
    [Condition.built]: (condition, { decoration }) => [Number(isBuilt(condition, decoration)), 1],
    [Condition.people]: ({ v }, { people }, { npcType }) => [people.get(npcType)?.length ?? 0, Number(v)],
    [Condition.matching]: ({ v, x = 0 }, { decoration }) => [matching(v, decoration).length, x],
    [Condition.appointed]: ({ v, s }, { posts }) => [
        Number(checkNpcBindClassroom(v as string, posts.dirty, s as keyof ClassroomPosts)),
        1,
    ],
    [Condition.flyers]: ({ v }, { flyers }) => [flyers.recruitNum, Number(v)],
};

/** Whether a task is done. */
export function checkUnlockingConditions(
    task: TaskCfg | null | undefined,
    decoration: Decoration,
    people: ReadonlyMap<number, readonly number[]>,
    _actions: ReadonlyMap<string, number>,
    posts: ClassroomBindStoreC,
    flyers: FlyersC,
): boolean {
    const school = { decoration, people, posts, flyers };
    const isMet = (condition: TaskCondition) => {
        const [now, total] = COUNTS[condition.k]?.(condition, school, task!) ?? [0, 0];
        return now >= total;
    };
    return !task || task.condition.every(isMet);
}

/** Conditions that are met or not, without anything in between. The progress counts those that are met. */
const ONE_BY_ONE: number[] = [Condition.built, Condition.appointed];

/** Returns the progress of a task. Its first condition decides what is counted. */
export function countProgress(task: TaskCfg, school: School): Progress {
    const [first] = task.condition;
    const count = first && COUNTS[first.k];
    if (!count) return [0, 0];
    if (ONE_BY_ONE.includes(first.k)) {
        return [task.condition.filter((one) => count(one, school, task)[0]).length, task.condition.length];
    }
    const [now, total] = count(first, school, task);
    // Only the last `x` of `total` belong to this task, the others to earlier tasks.
    return first.x ? [first.x - (total - now), first.x] : [now, total];
}

export interface GuideTarget {
    type?: number;
    unlock?: string;
    recruit: [npcType: number | undefined, count: number | undefined];
    fuzzy?: string;
}

type Guide = Partial<GuideTarget>;

const recruit = ({ npcType, target }: TaskCfg, { v }: TaskCondition): Guide => ({
    type: TaskType.recruit,
    recruit: [npcType, Number(v)],
    unlock: target,
});

/** Returns the room that matches `target`. Of several rooms, returns the first without furniture that matches `v`. */
function findRoom({ target }: TaskCfg, { v }: TaskCondition, decoration: Decoration) {
    const rooms = matching(target, decoration);
    if (rooms.length === 1) return rooms[0];
    const equipped = matching(v, decoration);
    return rooms.find((room) => !equipped.some((uname) => uname.includes(room)));
}

const GUIDES: Record<number, (task: TaskCfg, condition: TaskCondition, decoration: Decoration) => Guide | undefined> = {
    [Condition.built]: (task, condition, decoration) =>
        isBuilt(condition, decoration)
            ? undefined
            : { type: TaskType.unlock, unlock: task.interactType || (condition.v as string) },
    [Condition.people]: recruit,
    [Condition.flyers]: recruit,
    [Condition.matching]: (...question) => ({ type: TaskType.fuzzy, fuzzy: findRoom(...question) }),
    [Condition.appointed]: () => ({ type: TaskType.appoint }),
};

/** Returns where the "go" button of a task leads. */
export function getGuioTargetUnlock(task: TaskCfg, decoration: Decoration): GuideTarget {
    for (const condition of task.condition) {
        const guide = GUIDES[condition.k]?.(task, condition, decoration);
        if (guide) return { recruit: [undefined, undefined], ...guide };
    }
    return { recruit: [undefined, undefined] };
}

const SHOWN_AWARDS = [1, 2];

/** Returns the award that the player is shown: coins or diamonds. */
export function analysisAward(task: TaskCfg | null | undefined) {
    if (task) return task.awards.filter(({ k }) => SHOWN_AWARDS.includes(k)).pop();
    if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('无效的配置');
    return undefined;
}

/** Splits a text at its marks into parts that are alternately plain and highlighted. */
export function splitDes(text: string, [open, close]: readonly string[] = ['【', '】']): string[] {
    const [first, ...marked] = text.split(open);
    return [
        first,
        ...marked.map((part) => part.split(close)).flatMap((part) => (part.length > 1 ? part.slice(0, 2) : [])),
    ];
}

/** Like `splitDes`, but returns an empty list for a text without marks. */
export function splitDesTwo(text: string, [open, close]: readonly string[] = ['[', ']']): string[] {
    const [first, ...rest] = text.split(open);
    const marked = rest.filter((part) => part !== '');
    return marked.length > 0 ? [first, ...marked.flatMap((part) => part.split(close))] : [];
}
