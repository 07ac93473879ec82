import { NpcType } from 'app_b/constant/npc_con';
import { NpcDestroyCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { SchoolUISys } from 'app_b/scene/system/school_ui_sys';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';

const COUNT = 'app_c-student_info-student_info';

test('counts the enrolled students, and shows 0 when all have left', async () => {
    const { show, texts } = await openScreenStage(COUNT);
    const { world } = await openSchool();
    world.registerSystem('schoolUISys', new SchoolUISys());
    const count = show(COUNT);
    expect(texts(count)).toEqual(['40/40']);
    world.single(NpcDestroyCmdC).info = { npcType: NpcType.stu };
    expect(texts(count)).toEqual(['0/40']);
});
