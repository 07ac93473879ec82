import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC, SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { AppointMasterCmdC, AppointNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcAttrC, NpcFreeDataC, NpcIdxC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { AcheveBindClassC } from 'app_b/ecs/component/school_fun_c';
import { AppointState, AppointStateFlag } from 'app_b/ecs/component/school_show_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getSkillCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { findSkill } from 'app_b/scene/manage/npc_skill_manage';
import { getEidByIdx } from 'app_b/utils/npc_fun_tool';
import { Entity, type World } from 'zu_utils/util/ecs';
import { finishRooms } from './logic_building';

const POSTS = ['Chinese', 'Math', 'Master'] as const;

const NO_LESSONS = { platform: null, subject: null, classRoom: null, tv: null, blackboard: null };

/** Returns the event names of skills, by which `findSkill` finds their rules. */
export const eventsOf = (skills: readonly number[]): string[] =>
    skills.flatMap((id) => getSkillCfg().get(id)?.eventName ?? []);

function findTeacher(world: World, idx: number | null) {
    const eid = idx && getEidByIdx(idx, world.fetchData(Entity, NpcIdxC), world.fetchData(Entity, NpcTypeC));
    return eid ? world.fetchData(Entity, NpcFreeDataC).get(eid) : undefined;
}

function update(data: NpcFreeDataC, changes: Record<string, unknown>) {
    const all = data.getAllFreeData();
    for (const [key, value] of Object.entries(changes)) all.set(key, value);
    data.setAllFreeData(all);
}

function clearRoomBind(world: World, idx: number) {
    const posts = world.single(ClassroomBindStoreC);
    for (const room of initAreaRoomList()) {
        for (const post of POSTS) if (posts.get(room)?.[post] === idx) posts.set(room, post, null);
    }
}

/** Ends the effects that the class master has on the classroom. */
function endMastery(world: World, room: string) {
    world.single(AcheveBindClassC).deleteClassInfo(room);
    world.single(SchoolSkillC).removeSkill(room);
}

/** Removes a teacher from all posts, also as class master. `classRoom` and `subject` of its data stay. */
export function clearPosts(world: World, idx: number, data: NpcFreeDataC) {
    const room = data.getFreeData('classRoom');
    clearRoomBind(world, idx);
    if (!data.getFreeData('master')) return;
    data.setFreeData('master', false);
    if (room) endMastery(world, room);
}

/** Gives a teacher the lessons of a subject in a classroom, or takes them away. */
export function appointTeacher(world: World) {
    const { classRoom, subject, npcId, isAppoint } = world.single(AppointNpcCmdC).appointInfo;
    finishRooms(world);
    const data = findTeacher(world, npcId);
    const room = `school01$cla0${classRoom}`;
    const posts = world.single(ClassroomBindStoreC);
    const held = posts.get(room);
    const stands = world.single(DecorationStoreC).getUnlockList().includes(room);
    if (!npcId || !data || !held || !stands || (subject !== 'Chinese' && subject !== 'Math')) return;
    const result = world.single(AppointState);
    const answer = (state: number) => {
        result.info = { state, data: { classRoom: room } };
    };
    if (!isAppoint) {
        clearPosts(world, npcId, data);
        update(data, NO_LESSONS);
        return answer(AppointStateFlag.off);
    }
    if (held[subject] && held[subject] !== npcId) return answer(AppointStateFlag.appointErr);
    clearPosts(world, npcId, data);
    posts.set(room, subject, npcId);
    // Classrooms 4 to 6 have the layout of the fourth, the others that of the first.
    const piece = `${room}$cla0${Number(classRoom) > 3 ? 4 : 1}`;
    const places = { platform: `${piece}_table$enter`, blackboard: `${piece}_blackbo`, tv: `${piece}_tv` };
    update(data, { ...places, subject, classRoom: room });
    answer(AppointStateFlag.on);
}

/** Appoints or removes a teacher as class master of its classroom. */
export function appointClassMaster(world: World) {
    const { id, isMaster } = world.single(AppointMasterCmdC).masterAppintInfo;
    const data = findTeacher(world, id);
    const room = data?.getFreeData('classRoom');
    if (!id || !data || !room) return;
    const posts = world.single(ClassroomBindStoreC);
    const result = world.single(AppointState);
    const before = posts.get(room)?.Master;
    if (!isMaster) {
        if (before !== id) return;
        endMastery(world, room);
        posts.set(room, 'Master', null);
        data.setFreeData('master', false);
        result.info = { state: AppointStateFlag.offMas };
        return;
    }
    if (before) {
        findTeacher(world, before)?.setFreeData('master', null);
        posts.set(room, 'Master', null);
        endMastery(world, room);
    }
    data.setFreeData('master', true);
    const names = applySkills(world, room, data);
    posts.set(room, 'Master', id);
    world.single(SchoolSkillC).setSkill(room, names);
    result.info = { state: AppointStateFlag.master };
}

function applySkills(world: World, classRoom: string, data: NpcFreeDataC): string[] {
    const person = getSubjectCfg(NpcType.tea).get(Number.parseInt(data.getFreeData('cfgId') ?? '', 10));
    const names = eventsOf(person?.skill ?? []);
    for (const name of names) {
        findSkill(name)?.({
            subType: 'All',
            classRoom,
            freedata: world.fetchData(Entity, NpcFreeDataC),
            npcAttr: world.fetchData(Entity, NpcAttrC),
            npcType: world.fetchData(Entity, NpcTypeC),
            isShow: true,
            achevement: world.single(AcheveBindClassC),
        });
    }
    return names;
}
