import { NpcType } from 'app_b/constant/npc_con';
import { ClassStateC } from 'app_b/ecs/component/class_store_c';
import { NpcMoodShowC, StopClassShowCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { KnowledgeShowC } from 'app_b/ecs/component/school_show_c';
import { getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { byEidgetRealUname } from 'app_b/utils/school_scene_tool';
import { openSchool } from 'content/school/open';
import { beforeEach, expect, test, vi } from 'vitest';
import { PreferbModelLibs, type ScenePool } from 'zu_common/scene_show/component/scene_show_c';
import { Entity, type World } from 'zu_utils/util/ecs';
import { KnowledgeShowSys } from './knowledge_show_sys';
import { SchoolMoodShowSys } from './mood_show_sys';
import { StopClassShowSys } from './stopclass_show_sys';

/** Labels over places and characters. The key is type and text, or type and character. */
const labels = new Map<string, unknown>();
vi.mock('app_b/scene/manage/mixgui_manage', () => ({
    MixGuiManage: {
        createMixGui(type: string, anchor: number[] | { eid: string }, { text }: { text: string }) {
            const isPlace = Array.isArray(anchor);
            labels.set(`${type} ${isPlace ? text : anchor.eid}`, isPlace ? anchor : text);
        },
        recycleMixGui: (key: string, type: string) => void labels.delete(`${type} ${key}`),
    },
}));

let world: World;
let eid: number;
let student: string;

beforeEach(async () => {
    ({ world } = await openSchool());
    world.registerSingle(new PreferbModelLibs(), 'preferbModelLibs');
    const node = { position: { x: 10, y: 0, z: 20 } };
    world.single(PreferbModelLibs).recyclePool = { findTransformNode: () => node } as unknown as ScenePool;
    for (const System of [StopClassShowSys, KnowledgeShowSys, SchoolMoodShowSys]) {
        world.registerSystem(System.name, new System());
    }
    [eid] = getAllNpcEntityId(NpcType.stu, world.fetchData(Entity, NpcTypeC));
    student = byEidgetRealUname(eid)!;
    labels.clear();
});

test.each([
    ['school01$cla02', [6.5, 0.1, 14.5]],
    ['school01$cla05', [4.5, 0.1, 16.5]],
])('a strike in %s hangs a sign there and marks who began it, until it is over', (room, place) => {
    const strikes = world.single(ClassStateC);
    const begin = () => {
        strikes.setStuMap(room, student);
        strikes.setClassMap(room, 'stop_class');
        world.single(StopClassShowCmdC).id = eid;
    };
    const ends = [() => strikes.setClassMap(room, null), () => strikes.resetClassMap()];
    for (const end of ends) {
        begin();
        expect([...labels]).toEqual([
            [`stop_class ${room}`, place],
            [`staticText ${student}`, ''],
        ]);
        end();
        expect([...labels]).toEqual([]);
        world.single(StopClassShowCmdC).id = 0;
    }
});

test('shows over students what they learn and how their mood changes', () => {
    world.single(KnowledgeShowC).changeState(100, 12, true, eid, 'Math');
    expect([...labels.values()]).toEqual(['数学:12']);
    for (const change of [-5, 0]) world.single(NpcMoodShowC).setShowInfo(eid, change);
    expect([...labels.values()]).toEqual(['-5']);
});

test('shows the labels of students in one classroom one after the other', () => {
    vi.useFakeTimers();
    const freeData = world.fetchData(Entity, NpcFreeDataC);
    const roomOf = (student: number) => freeData.get(student)!.getFreeData('classRoom');
    const students = getAllNpcEntityId(NpcType.stu, world.fetchData(Entity, NpcTypeC));
    const neighbour = students.find((one) => one !== eid && roomOf(one) === roomOf(eid))!;
    const stranger = students.find((one) => roomOf(one) !== roomOf(eid))!;
    for (const [i, one] of [eid, neighbour, stranger].entries()) {
        world.single(KnowledgeShowC).changeState(0, i, true, one, 'Math');
    }
    expect([...labels.values()]).toEqual(['数学:0', '数学:2']);
    vi.advanceTimersByTime(2000);
    expect([...labels.values()]).toEqual(['数学:0', '数学:2', '数学:1']);
    vi.useRealTimers();
});
