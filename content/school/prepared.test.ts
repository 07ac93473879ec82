import { getMap } from 'app_a/util/cfg_map';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { school_levelCfg, TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { cookCfg, financeCfg, subjectCfg } from 'app_b/cfg/subject/subject.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC, NpcStoreFreeDataC } from 'app_b/ecs/component/npc_store_c';
import { registerPersistedStores } from 'app_b/ecs/component/persisted';
import { DecorationStoreC, SchoolLevelC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { TaskCfg, type TaskCondition } from 'app_c/cfg/task/task.struct';
import { School } from 'content/check/school';
import { readSources } from 'content/check/sources';
import { loadTables } from 'content/tables/files';
import { beforeAll, expect, test } from 'vitest';
import { FrameTime } from 'zu_common/scene/single/global';
import { World } from 'zu_utils/util/ecs';
import { prepareSchool } from './prepared';

const world = new World();
const { nodes } = new School(readSources());

beforeAll(() => {
    loadTables();
    world.registerSingle(new FrameTime(), 'frameTime');
    registerPersistedStores(world);
    prepareSchool(world);
});

const decoration = () => world.single(DecorationStoreC).info;
const roster = () => [...world.single(NpcStoreC).needLoadNpcType];
const people = (type: number) => roster().filter((entry) => entry[1] === type);

test('every node has the right prefab and comes after its parent', () => {
    const made = new Set(['school01']);
    for (const [uname, pid] of decoration().nodeTree) {
        expect(made).toContain(uname.slice(0, uname.lastIndexOf('$')));
        expect(pid.replace(/_[23]$/, '')).toBe(nodes.get(uname)?.pid);
        made.add(uname);
    }
});

test('only rooms for sale have a sign', () => {
    const { tipsList, nodeTree } = decoration();
    expect(tipsList.sort()).toEqual(['school01$cla06lock', 'school01$gam01lock']);
    expect(tipsList.every((lock) => nodeTree.has(lock))).toBe(true);
});

test('every student has a desk, every lesson a teacher, every employee a workplace', () => {
    expect(people(NpcType.stu)).toHaveLength(40);
    const desks = decoration().unlockList.filter((uname) => /\$cla0[14]_desk0\d$/.test(uname));
    expect(desks).toHaveLength(40);
    const posts = [...world.single(ClassroomBindStoreC).dirty];
    for (const [room, { Chinese, Math: maths, Master }] of posts.slice(0, 5)) {
        expect([room, Chinese, maths, Master]).not.toContain(null);
    }
    const standing = (uname: unknown) => nodes.has(String(uname));
    for (const data of world.single(NpcStoreFreeDataC).tempData.values()) {
        const places = [...data].filter(([, value]) => String(value).startsWith('school01$'));
        expect(places.length).toBeGreaterThan(0);
        expect(places.filter(([, value]) => !standing(value))).toEqual([]);
    }
});

test('the staff is within the hiring limits, and income covers wages twice', () => {
    for (const { npcType, limit } of getMap(RecruitCfg)!.values())
        expect(people(npcType).length).toBeLessThanOrEqual(limit);
    const staff = [...world.single(NpcStoreFreeDataC).tempData.values()].map((data) => Number(data.get('cfgId')));
    const wage = (id: number) => (getMap(subjectCfg, id) ?? getMap(financeCfg, id) ?? getMap(cookCfg, id))!.pay;
    const wages = staff.reduce((sum, id) => sum + wage(id), 0);
    const { decorationLevel } = decoration();
    const income = [...getMap(FacilitiesCfg)!.values()]
        .filter(({ uname, level }) => level <= (decorationLevel.get(uname) ?? 0))
        .flatMap(({ attribute }) => attribute)
        .reduce((sum, { k, v }) => (k === 'stuSubsidy' ? sum + v : sum), 20);
    expect(income).toBeGreaterThan(2 * wages);
});

test('the next task is open, all before it are done, and the level is earned', () => {
    const { unlockList, decorationLevel, completed } = decoration();
    const posts = world.single(ClassroomBindStoreC);
    const holds = ({ k, v, l = 1, x = 1, s }: TaskCondition, npcType: number): boolean => {
        if (k === 1) return (decorationLevel.get(String(v)) ?? 0) >= l;
        if (k === 2) return people(npcType).length >= Number(v);
        if (k === 3) return unlockList.filter((uname) => new RegExp(String(v)).test(uname)).length >= x;
        if (k === 4) return posts.get(String(v))?.[s as 'Math'] != null;
        return true;
    };
    const open = [...getMap(TaskCfg)!.values()].find(
        ({ condition, npcType }) => !condition.every((each) => holds(each, npcType)),
    );
    expect(world.single(TaskStoreC).currentId).toBe(open?.id);

    const built = (100 * completed) / TOTAL_COM_NUM;
    const level = [...getMap(school_levelCfg)!.values()].filter(
        ({ bulidCompletion }) => built > bulidCompletion,
    ).length;
    expect(world.single(SchoolLevelC).level).toBe(level);
});
