import { SchoolLevelC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';

const BADGE = 'app_c-level_des-level-level';
const PAGE = 'app_c-level_des-level_up-level_up';

test('the main screen has the new level also when the celebration is cut short', async () => {
    const stage = await openScreenStage(BADGE, PAGE);
    const { world } = await openSchool();
    const level = world.single(SchoolLevelC);
    level.updateLevel(1);
    const badge = stage.show(BADGE);
    level.updateLevel(2);
    const page = stage.show(PAGE);
    const name = stage.texts(page).find((text) => text.endsWith('小学'))!;
    expect(stage.texts(badge)).not.toContain(name);
    removeWidget(page);
    expect(stage.texts(badge)).toContain(name);
});
