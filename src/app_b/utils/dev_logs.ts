/*
 * Prints parts of the school's state to the browser's console. Commands that need the world read
 * save_con.world when they run, not when the table is built, so the table can exist before a
 * school is open and follows a change of school. The commands about characters first turn a type
 * into entity ids and then look up the data of those ids.
 */
import { save_con } from 'app_a/cmd/data_con';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { Component, Entity, writeNotify } from 'zu_utils/util/ecs';

const people = (type: number) => getAllNpcEntityId(type, save_con.world.fetchData(Entity, NpcTypeC));
/**
 * Gives undefined for an entity without NpcFreeDataC. The mapped lists keep that gap, so code that
 * reads them needs `?.`.
 */
const dataOf = (eid: number) => save_con.world.fetchData(Entity, NpcFreeDataC).get(eid)?.getAllFreeData();

class Sample extends Component {
    /**
     * The initializer is part of the check in cpcpcp: a standard class field creates an own
     * property that hides an accessor on the prototype, while a plain assignment would go through
     * its setter.
     */
    @writeNotify value = 0;
}

/** Commands for the browser's console that log the school's state. */
export const logs = {
    findW: () => console.log(save_con.world),
    getDay() {
        const { ter, day } = save_con.world.single(TimelineC).schoolTimeInfo;
        console.log(ter, day);
    },
    getSubject: () => console.log(SubjectManage.getCurrSubject()),
    getD: () => console.log(save_con.world.single(DecorationStoreC).info),
    showDecoration: () => console.log(save_con.world.single(DecorationStoreC)),
    testRoomBind: () => console.log(save_con.world.single(ClassroomBindStoreC).dirty),

    eid: () => console.log([...save_con.world.fetchData(Entity, NpcTypeC).iter()].map(([eid]) => eid)),
    getFreeData: (type: number) => console.log(people(type).map(dataOf)),
    // A type without an entry in npcNum prints 0 instead of undefined.
    showNpcNum: (type: number) => console.log(save_con.world.single(NpcStoreC).npcNum.get(type)?.length ?? 0),
    classifyGender() {
        const students = people(NpcType.stu).map(dataOf);
        // A student without data matches neither gender, so the two lists together can be shorter
        // than the list of students.
        const those = (gender: string) => students.filter((data) => data?.get('gender') === gender);
        console.log('男学生', those('man'), '女学生', those('woman'));
    },
    getLineNum() {
        for (const [, line] of save_con.world.fetchData(Entity, LineUpC).iter())
            if (line.typeId === 'fin01_lineup') console.log('排队点的使用人数', line.users.length);
    },

    /** Checks the build: with standard class fields, `value` is a plain property and notifies no listener. */
    cpcpcp() {
        const sample = new Sample();
        sample.value = 1;
        // The descriptor tells the two builds apart: undefined means that the prototype has no
        // accessor for `value`, while an entry with `set` means that a write can be noticed,
        // provided the instance has no own `value`.
        console.log(sample, Object.getOwnPropertyDescriptor(Sample.prototype, 'value'));
    },
};
