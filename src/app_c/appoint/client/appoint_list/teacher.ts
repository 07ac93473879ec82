import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC, type ClassroomPosts } from 'app_b/ecs/component/class_store_c';
import { NpcAttrC, NpcFreeDataC, NpcIdxC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { getSkillCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { getClassBindInfo } from 'app_b/utils/npc_fun_tool';
import { Entity, type World } from 'zu_utils/util/ecs';

export type PostKey = keyof ClassroomPosts;

/** Data that the screens show about a teacher. */
export interface Teacher {
    id: number;
    know: number;
    admin: number;
    knowAdd: number;
    adminAdd: number;
    /** Subject of the lessons; empty for a teacher without a class. */
    subject: string;
    isMaster: boolean;
    /** Number of the classroom. */
    classIdx: string;
    level: number;
    starLevel: number;
    name: string;
    image: string;
    skillName: string;
    skillInfo: string;
    type: number;
}

export function teacherOf(world: World, id: number): Teacher {
    const data = world.fetchData(Entity, NpcFreeDataC).get(id);
    const attributes = world.fetchData(Entity, NpcAttrC).get(id);
    const attribute = (key: string) => attributes?.getAttr<number>(key) ?? 0;
    const row = getSubjectCfg(NpcType.tea).get(Number.parseInt(data?.getFreeData('cfgId') ?? '', 10));
    const skill = getSkillCfg().get(row?.skill[0] ?? 0);
    return {
        id,
        know: attribute('know'),
        admin: attribute('admin'),
        knowAdd: attribute('knowAdd'),
        adminAdd: attribute('adminAdd'),
        subject: data?.getFreeData('subject') ?? '',
        isMaster: !!data?.getFreeData('master'),
        classIdx: data?.getFreeData('classRoom')?.slice(-1) ?? '',
        level: attribute('level'),
        starLevel: attribute('star'),
        name: row?.name ?? '',
        image: row?.image ?? '',
        skillName: skill?.skillName ?? '无技能',
        skillInfo: skill?.des ?? '',
        type: NpcType.tea,
    };
}

/**
 * Returns the candidates for a post: for a subject, all teachers, those without a class first; for the class master,
 * the teachers of the classroom.
 */
export function candidatesFor(world: World, post: PostKey, classIdx: number): Teacher[] {
    const types = world.fetchData(Entity, NpcTypeC);
    if (post === 'Master') {
        const posts = world.single(ClassroomBindStoreC);
        const room = initAreaRoomList()[classIdx];
        const { Chinese, Math: math } = getClassBindInfo(room, posts, world.fetchData(Entity, NpcIdxC), types);
        return [Chinese, math].flatMap((id) => (id ? teacherOf(world, id) : []));
    }
    const teachers: Teacher[] = [];
    for (const [id, { ftype }] of types.iter()) {
        if (ftype !== NpcType.tea) continue;
        const teacher = teacherOf(world, id);
        if (teacher.subject) teachers.push(teacher);
        else teachers.unshift(teacher);
    }
    return teachers;
}
