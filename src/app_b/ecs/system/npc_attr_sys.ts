import { floatOperation } from 'app_a/util/tool';
import { NpcAttrC } from 'app_b/ecs/component/npc_fun_c';
import { TeacherLeveupShowC } from 'app_b/ecs/component/school_show_c';
import { getTeacherLevelCfg } from 'app_b/ecs/utils/cfg_tool';
import { Entity, listenModify, type ModifyEvent, type Multi, type Single, type World, write } from 'zu_utils/util/ecs';

const LEVELS_PER_STAR = 10;

/** Raises the level of teachers who have enough experience. */
export class NpcAttrSys {
    @listenModify([Entity, NpcAttrC])
    @write([Entity, NpcAttrC], TeacherLeveupShowC)
    npcAttrUpdate(
        { id }: ModifyEvent,
        _world: World,
        [components, { data: notices }]: [Multi<NpcAttrC>, Single<TeacherLeveupShowC>],
    ) {
        const teacher = components.get(id);
        if (teacher?.noticeAttr()?.key !== 'exp') return;
        const number = (key: string) => teacher.getAttr(key) ?? 0;
        const [level, exp] = [number('level'), number('exp')];
        const needed = getTeacherLevelCfg().get(level)?.exp;
        if (!needed || exp < needed || level >= LEVELS_PER_STAR * number('star')) return;
        notices.addMsg(`恭喜${teacher.getAttr('name')}老师成功升至${level + 1}级`);
        teacher.setAttr('level', level + 1);
        teacher.setAttr('know', floatOperation(number('know'), number('knowAdd'), 'add', 1));
        teacher.setAttr('admin', floatOperation(number('admin'), number('adminAdd'), 'add', 1));
        // Triggers this listener again, so a large gain brings several levels.
        teacher.setAttr('exp', exp - needed);
    }
}
