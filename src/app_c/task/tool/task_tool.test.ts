import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { type Decoration, FlyersC } from 'app_b/ecs/component/school_store_c';
import { TaskCfg, type TaskCondition } from 'app_c/cfg/task/task.struct';
import { expect, test } from 'vitest';
import {
    analysisAward,
    checkUnlockingConditions,
    getGuioTargetUnlock,
    splitDes,
    splitDesTwo,
    TaskType,
} from './task_tool';

const [first, second, desk] = ['school01$cla01', 'school01$cla02', 'school01$cla01$cla01_desk01'];
const shelf = 'school01$lib01$lib01_shujia01';

const decoration = {
    unlockList: [first, desk, second, shelf],
    decorationLevel: new Map([
        [first, 1],
        [desk, 1],
        [second, 1],
    ]),
} as Decoration;

const task = (condition: TaskCondition[], more: Partial<TaskCfg> = {}) =>
    new TaskCfg({ npcType: NpcType.stu, interactType: '', target: '', awards: [], ...more, condition });

function isDone(...condition: TaskCondition[]) {
    const posts = new ClassroomBindStoreC();
    posts.set(first, 'Math', 2);
    const flyers = new FlyersC();
    flyers.recruitNum = 3;
    const people = new Map([[NpcType.stu as number, [1, 2, 3, 4, 5, 6, 7, 8]]]);
    return checkUnlockingConditions(task(condition), decoration, people, new Map(), posts, flyers);
}

const desks = '\\$cla\\d\\d_desk\\d\\d$';

test.each<[boolean, TaskCondition]>([
    [true, { k: 1, v: desk }],
    [false, { k: 1, v: desk, l: 2 }],
    [false, { k: 1, v: 'school01$can01' }],
    [false, { k: 1, v: shelf }],
    [true, { k: 2, v: 8, x: 9 }],
    [false, { k: 2, v: 9, x: 1 }],
    [true, { k: 3, v: '^school01\\$cla0\\d$', x: 2 }],
    [false, { k: 3, v: desks, x: 2 }],
    [true, { k: 4, v: first }],
    [true, { k: 4, v: first, s: 'Math' }],
    [false, { k: 4, v: first, s: 'Chinese' }],
    [true, { k: 5, v: 3 }],
    [false, { k: 5, v: 4 }],
    [true, { k: 9, v: '' }],
])('%s for %o', (done, condition) => {
    expect(isDone(condition)).toBe(done);
    expect(isDone({ k: 1, v: first }, condition, { k: 1, v: desk })).toBe(done);
});

test('a task without conditions counts as done, and so does a missing task', () => {
    expect(isDone()).toBe(true);
    const nothing = [undefined, decoration, new Map(), new Map(), new ClassroomBindStoreC(), new FlyersC()] as const;
    expect(checkUnlockingConditions(...nothing)).toBe(true);
});

test('"go" leads to what is missing first', () => {
    const lead = (condition: TaskCondition[], more?: Partial<TaskCfg>) =>
        getGuioTargetUnlock(task(condition, more), decoration);
    const built = { k: 1, v: first };
    const missing = { k: 1, v: 'school01$can01' };
    const nobody = [undefined, undefined];
    expect(lead([built, { k: 4, v: second }, missing])).toEqual({ type: TaskType.appoint, recruit: nobody });
    expect(lead([built, missing])).toEqual({ type: TaskType.unlock, unlock: 'school01$can01', recruit: nobody });
    expect(lead([missing], { interactType: 'can01lock' }).unlock).toBe('can01lock');
    const recruit = { type: TaskType.recruit, recruit: [NpcType.stu, 2], unlock: 'gate' };
    expect(lead([{ k: 2, v: 2 }, missing], { target: 'gate' })).toEqual(recruit);
    expect(lead([built])).toEqual({ recruit: nobody });

    const findRoom = (target: string) => lead([{ k: 3, v: desks, x: 9 }], { target }).fuzzy;
    expect(findRoom('^school01\\$cla0\\d$')).toBe(second);
    expect(findRoom('^school01\\$cla01$')).toBe(first);
    expect(findRoom('^school01\\$par')).toBeUndefined();
});

test('returns the last award in coins or diamonds', () => {
    const [coins, diamonds] = [
        { k: 1, v: 300 },
        { k: 2, v: 5 },
    ];
    expect(analysisAward(task([], { awards: [diamonds, coins] }))).toBe(coins);
    expect(analysisAward(task([], { awards: [coins, diamonds, { k: 7, v: 1 }] }))).toBe(diamonds);
    expect(analysisAward(undefined)).toBeUndefined();
});

test.each([
    ['摆【8 张】课桌，再来【一盆】花', ['摆', '8 张', '课桌，再来', '一盆', '花']],
    ['【全部】', ['', '全部', '']],
    ['开始【没完', ['开始']],
    ['plain', ['plain']],
])('cuts %s', (text, runs) => expect(splitDes(text)).toEqual(runs));

test.each([
    ['go [there] now', ['go ', 'there', ' now']],
    ['[now]', ['', 'now', '']],
    ['what[', []],
    ['plain', []],
])('cuts the speech %s', (text, runs) => expect(splitDesTwo(text)).toEqual(runs));
