import { popNew } from 'app_a/util/open';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import type { Statistics } from './statistics';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn() }));
vi.mock('app_b/scene/manage/interaction_manage', () => ({ Interaction: { areaRoomHit: vi.fn() } }));
vi.mock('app_b/utils/school_scene_show_tool', async (original) => ({
    ...(await original<object>()),
    byNamegetTransform() {},
    roomGuide() {},
}));

const SCREEN = 'app_c-statistics-statistics';

test('leads to built rooms, offers those that can be built, and does nothing for others', async () => {
    const { world } = await openSchool();
    const { show } = await openScreenStage(SCREEN);
    const go = (room: string) => {
        const page = show(SCREEN, {}) as Statistics;
        page.closePage = vi.fn();
        page.goroom(page.props.decorationList.findIndex(({ uname }) => uname === room));
        return vi.mocked(page.closePage).mock.calls.length;
    };
    expect([go('school01$cla06'), vi.mocked(popNew).mock.calls]).toEqual([0, []]);
    expect(go('school01$cla01')).toBe(1);
    expect(Interaction.areaRoomHit).toHaveBeenCalledWith('school01$cla01');
    world.single(CurrencyStoreC).changeMoney(1_000_000);
    expect(go('school01$cla06')).toBe(1);
    expect(popNew).toHaveBeenCalledWith(expect.stringContaining('unlock_areaRoom'), {
        areaPrefix: 'school01$cla06lock',
        taskTips: true,
    });
});
