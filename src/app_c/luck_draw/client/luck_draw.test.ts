import { LuckDrawInfoSingle } from 'app_b/ecs/component/school_store_c';
import { openSchool, type School } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { FrameTime } from 'zu_common/scene/single/global';
import type { World } from 'zu_utils/util/ecs';
import type { LuckDraw } from './luck_draw';

const { tips, videos } = vi.hoisted(() => ({ tips: [] as string[], videos: [] as string[] }));
vi.mock('app_a/util/open', () => ({
    popNew: () => {},
    popTip: (_name: string, { text }: { text: string }) => tips.push(text),
}));
vi.mock('app_a/ad/ad', () => ({
    AdManage: { loadAd: async () => {}, showAd: async (kind: string) => videos.push(kind) },
}));
vi.mock('zu_common/gateway/index', () => ({ GateWay: { request: async () => {} } }));

const NAME = 'app_c-luck_draw-client-luck_draw';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let school: School;
let world: World;
let page: LuckDraw;

const draws = () => world.single(LuckDrawInfoSingle).info;
const rest = () => {
    world.single(FrameTime).count = draws().timer;
    page.calcTime();
};

beforeAll(async () => {
    stage = await openScreenStage(NAME);
});

beforeEach(async () => {
    tips.length = 0;
    videos.length = 0;
    school = await openSchool();
    ({ world } = school);
    page = stage.show(NAME) as unknown as LuckDraw;
    page.calcTime();
});

test('three wishes a day are free, then each costs a video, and ten are enough', () => {
    for (let i = 0; i < 3; i++) {
        page.click();
        page.calcTime();
        page.click();
        rest();
    }
    expect(draws().num).toBe(3);
    expect(tips).toEqual(['冷却中', '冷却中', '冷却中']);

    page.click();
    expect([videos.length, draws().num]).toEqual([0, 3]);
    for (let i = 3; i < 10; i++) {
        page.changeBtn(true);
        page.click();
        page.adShowEnd(false);
        page.changeBtn(true);
        page.click();
        page.adShowEnd(true);
        rest();
    }
    expect([videos.length, draws().num]).toEqual([14, 10]);
    page.changeBtn(true);
    page.click();
    expect(tips.at(-1)).toBe('今日抽卡已达上限');
});

test('a new day brings new wishes while the game is open, and a restart keeps their number', async () => {
    const wish = () => {
        page.click();
        rest();
    };
    for (let i = 0; i < 3; i++) wish();
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_000);
    const frame = world.single(FrameTime);
    frame.running = true;
    page.calcTime();
    frame.running = false;
    wish();
    expect(draws().num).toBe(1);
    school.run(1);
    await new Promise((resolve) => setTimeout(resolve));
    ({ world } = await openSchool({ save: school.save }));
    expect(draws().num).toBe(1);
    clock.mockRestore();
});
