import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { BeforeCondType } from 'app_b/constant/decoration_con';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC, SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { BehaviorState, NpcAttrC, NpcFreeDataC, NpcIdxC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { AcheveBindClassC, GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DecorationStoreC, KnowledgeC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg, getSkillCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { findSkill } from 'app_b/scene/manage/npc_skill_manage';
import { FilterAppointNpc, getClassBindInfo } from 'app_b/utils/npc_fun_tool';
import { getAreaUnlockBeforeCond, judgeAreaUnlockCondition } from 'app_b/utils/school_decoration_tool';
import { Entity, type World } from 'zu_utils/util/ecs';

export interface Post {
    npcId: number | null;
    /** Portrait of the teacher in the post. */
    image: string;
    name: string;
}

export interface Classroom {
    /** Whether the classroom is built. */
    isLock: boolean;
    /** Whether the classroom is built, or could be built now. */
    isCanLock: boolean;
    /** Price of a classroom that isn't built yet. */
    price: number;
    /** Name of the room that has to be built first; empty if there is none. */
    before: string;
    teaInfo: { master: Post; math: Post; chinese: Post };
    stuNum: number;
    chinese: number;
    addChinese: number;
    math: number;
    addMath: number;
    skillName: string;
    skillDes: string;
}

/** Calculates the lesson bonuses from the skills of all class masters, as if every skill succeeded. */
export function showSkillBonuses(world: World) {
    const context = {
        subType: 'All',
        freedata: world.fetchData(Entity, NpcFreeDataC),
        npcAttr: world.fetchData(Entity, NpcAttrC),
        npcType: world.fetchData(Entity, NpcTypeC),
        achevement: world.single(AcheveBindClassC),
        isShow: true,
    };
    for (const [classRoom, names] of world.single(SchoolSkillC).getSkill()) {
        for (const name of names) findSkill(name)?.({ ...context, classRoom });
    }
}

export const classroomsOf = (world: World): Classroom[] => initAreaRoomList().map((room) => classroomOf(world, room));

function classroomOf(world: World, room: string): Classroom {
    const decoration = world.single(DecorationStoreC);
    const isLock = decoration.getUnlockList().includes(room);
    const conditions = isLock
        ? new Map()
        : getAreaUnlockBeforeCond(getRoomPlanCfg(`${room}lock`), decoration, world.single(CurrencyStoreC));
    const before = conditions.get(BeforeCondType.room);

    const freeData = world.fetchData(Entity, NpcFreeDataC);
    const attributes = world.fetchData(Entity, NpcAttrC);
    const types = world.fetchData(Entity, NpcTypeC);
    const posts = world.single(ClassroomBindStoreC);
    const holders = isLock ? getClassBindInfo(room, posts, world.fetchData(Entity, NpcIdxC), types) : {};
    const rowOf = (eid?: number | null) =>
        eid
            ? getSubjectCfg(NpcType.tea).get(Number.parseInt(freeData.get(eid)?.getFreeData('cfgId') ?? '', 10))
            : undefined;
    const post = (name: string, eid?: number | null): Post => ({
        npcId: eid ?? null,
        image: rowOf(eid)?.image ?? '',
        name,
    });
    const skill = getSkillCfg().get(rowOf(holders.Master)?.skill[0] ?? 0);
    const bonus = isLock ? world.single(AcheveBindClassC).getClassInfo(room) : { chinese: 0, math: 0 };
    const attribute = (eid: number | null | undefined, key: string) =>
        (eid && attributes.get(eid)?.getAttr<number>(key)) || 0;
    return {
        isLock,
        isCanLock: isLock || judgeAreaUnlockCondition(conditions),
        price: Number(conditions.get(BeforeCondType.gold)?.value ?? 0),
        before: before && !before.can ? (getRoomPlanCfg(before.value, true)?.title ?? '') : '',
        teaInfo: {
            master: post('班主任', holders.Master),
            math: post('数学老师', holders.Math),
            chinese: post('语文老师', holders.Chinese),
        },
        stuNum: studentsOf(world, room).length,
        chinese: attribute(holders.Chinese, 'know'),
        // Without a teacher, a subject isn't taught and gets no bonus.
        addChinese: holders.Chinese ? bonus.chinese : 0,
        math: attribute(holders.Math, 'admin'),
        addMath: holders.Math ? bonus.math : 0,
        skillName: skill?.skillName ?? '没有技能',
        skillDes: skill?.des ?? '该班级没有任何技能',
    };
}

/** Returns the students that `KnowledgeC` lists for the classroom; if it lists none, those in a lesson there now. */
function studentsOf(world: World, room: string): readonly number[] {
    const noted = world.single(KnowledgeC).stuNum.get(room) ?? [];
    if (noted.length > 0) return noted;
    const state = world.single(GlobalSchoolState).get();
    return FilterAppointNpc.findAttendClassByClassRoom(state, room, [
        world.fetchData(Entity, NpcFreeDataC),
        world.fetchData(Entity, BehaviorState),
        world.fetchData(Entity, NpcTypeC),
    ]);
}
