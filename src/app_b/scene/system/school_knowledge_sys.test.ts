import { school_levelCfg } from 'app_b/cfg/school_level/level.struct';
import { SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { NpcAchievementC, NpcAttrC, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { AcheveBindClassC, GlobalSchoolState, KnowledgeChangeCmdC } from 'app_b/ecs/component/school_fun_c';
import { KnowledgeShowC } from 'app_b/ecs/component/school_show_c';
import { DecorationStoreC, KnowledgeC, SchoolLevelC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { loadTables } from 'content/tables/files';
import { beforeEach, describe, expect, it } from 'vitest';
import { cfgMgr } from 'zu_utils/util/cfg';
import { Entity, World } from 'zu_utils/util/ecs';
import { SchoolKnowledgeSys } from './school_knowledge_sys';
import { LevelSys } from './school_level_sys';

const room = 'school01$cla01';
const [student, teacher] = [1, 2];
let world: World;

beforeEach(() => {
    loadTables();
    const levels = [
        [1, 0, 0],
        [2, 10, 100],
        [3, 30, 2000],
        [4, 10, 100],
    ];
    const rows = levels.map(([id, completion, knowledge]) =>
        school_levelCfg.__create([id, '', '', completion, knowledge]),
    );
    cfgMgr.setArr(school_levelCfg._$info.name, rows);
    world = new World();
    world.registerComponent(Entity, NpcAttrC);
    world.registerComponent(Entity, NpcFreeDataC);
    world.registerComponent(Entity, NpcAchievementC);
    for (const Single of [
        SchoolSkillC,
        AcheveBindClassC,
        GlobalSchoolState,
        KnowledgeChangeCmdC,
        KnowledgeShowC,
        DecorationStoreC,
        KnowledgeC,
        SchoolLevelC,
        TimelineC,
    ]) {
        world.registerSingle(new Single());
    }
    world.registerSystem('knowledgeSys', new SchoolKnowledgeSys());
    world.registerSystem('levelSys', new LevelSys());
    world.fetchData(Entity, NpcAchievementC).insert(student, new NpcAchievementC());
    const data = new Map<string, unknown>([
        ['classRoom', room],
        ['subject', 'Math'],
    ]);
    world.fetchData(Entity, NpcFreeDataC).insert(teacher, new NpcFreeDataC(data));
    const attributes = new NpcAttrC();
    attributes.setAttr('know', 20);
    world.fetchData(Entity, NpcAttrC).insert(teacher, attributes);
});

describe('a lesson', () => {
    it.each([
        ['without a master', undefined, 20],
        ['with a master without skills', [], 20],
        ['with a skilled master', ['proofTheory'], 24.5],
    ])('%s gives what the teacher knows', (_name, skills, gain) => {
        world.single(AcheveBindClassC).setClassInfo(room, { chinese: 9, math: 4.5 }, false);
        if (skills) world.single(SchoolSkillC).setSkill(room, skills);
        world.single(KnowledgeC).total = 0.1;
        world.single(KnowledgeChangeCmdC).addknow(student, teacher);
        const { total, schoolTotal } = world.single(KnowledgeC);
        expect([total, schoolTotal]).toEqual([gain + 0.1, gain + 0.1]);
        expect(world.fetchData(Entity, NpcAchievementC).get(student)!.getInfo('Math')).toBe(gain);
        expect(world.single(KnowledgeShowC).info).toEqual({
            start: 0.1,
            diff: gain,
            state: true,
            id: student,
            type: 'Math',
        });
    });

    it('counts for its term, and the best term is remembered', () => {
        const knowledge = world.single(KnowledgeC);
        const command = world.single(KnowledgeChangeCmdC);
        for (let i = 0; i < 2; i++) command.addknow(student, teacher);
        const begin = (ter: number) => {
            world.single(TimelineC).schoolTimeInfo.ter = ter;
            world.single(GlobalSchoolState).set('enter_school');
            return [knowledge.total, knowledge.schoolTotal];
        };
        expect([begin(1), begin(2)]).toEqual([
            [40, 40],
            [0, 40],
        ]);
        command.addknow(student, teacher);
        command.deductknow(50);
        expect([knowledge.total, knowledge.schoolTotal]).toEqual([0, 40]);
    });
});

it.each([
    [99, 500, 2],
    [49.5, 500, 1],
    [50, 100, 1],
    [0, 500, 5],
    [495, 1e6, 4],
])('with %d steps built and %d learned a school of level 5 has level %d', (completed, learned, level) => {
    world.single(SchoolLevelC).level = 5;
    world.single(DecorationStoreC).info.completed = completed;
    world.single(KnowledgeC).schoolTotal = learned;
    expect(world.single(SchoolLevelC).level).toBe(level);
});

it('the subject of a lesson is known by its key, by its name and by the day', () => {
    expect([SubjectManage.getCurrSubject(), SubjectManage.getCurrShowSub()]).toEqual(['Chinese', '语文']);
    SubjectManage.setSubject('Math');
    expect(SubjectManage.getCurrShowSub()).toBe('数学');
    expect([1, 4, 5].map(SubjectManage.getFieldByDay)).toEqual(['first', 'last', undefined]);
});
