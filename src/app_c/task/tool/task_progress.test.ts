import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { FlyersC } from 'app_b/ecs/component/school_store_c';
import { TaskCfg, type TaskCondition } from 'app_c/cfg/task/task.struct';
import { expect, test } from 'vitest';
import { countProgress } from './task_tool';

const posts = new ClassroomBindStoreC();
const flyers = new FlyersC();
const decoration = {
    unlockList: ['school01$cla01', 'school01$cla02', 'school01$can01'],
    decorationLevel: new Map([
        ['school01$cla01', 2],
        ['school01$cla02', 1],
    ]),
    nodeTree: new Map(),
    tipsList: [],
    completed: 0,
};

test.each<[string, TaskCondition[], number, [number, number]]>([
    [
        'pieces that stand',
        [
            { k: 1, v: 'school01$cla01' },
            { k: 1, v: 'school01$lib01' },
        ],
        0,
        [1, 2],
    ],
    [
        'pieces of a level',
        [
            { k: 1, v: 'school01$cla01', l: 2 },
            { k: 1, v: 'school01$cla02', l: 2 },
        ],
        0,
        [1, 2],
    ],
    ['people', [{ k: 2, v: 10 }], 4, [4, 10]],
    ['the last eight of ten', [{ k: 2, v: 10, x: 8 }], 2, [0, 8]],
    ['more than asked for', [{ k: 2, v: 10, x: 8 }], 11, [9, 8]],
    ['names by a pattern', [{ k: 3, v: 'cla0\\d$', x: 4 }], 0, [2, 4]],
    [
        'posts',
        [
            { k: 4, v: 'school01$cla01', s: 'Math' },
            { k: 4, v: 'school01$cla01', s: 'Chinese' },
        ],
        0,
        [1, 2],
    ],
    ['flyers', [{ k: 5, v: 3 }], 0, [0, 3]],
    ['nothing', [], 0, [0, 0]],
])('counts %s', (_name, condition, count, progress) => {
    const people = new Map([[2, [...Array(count).keys()]]]);
    posts.set('school01$cla01', 'Math', 1);
    const task = new TaskCfg({ id: 1, condition, npcType: 2 });
    expect(countProgress(task, { decoration, people, posts, flyers })).toEqual(progress);
});
