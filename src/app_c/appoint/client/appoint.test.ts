import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { AcheveBindClassC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, KnowledgeC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import type { World } from 'zu_utils/util/ecs';
import type { AppointList } from './appoint_list/appoint_list';
import { candidatesFor, type PostKey } from './appoint_list/teacher';
import { classroomsOf } from './appoint_page/classroom';

const { tips, opened } = vi.hoisted(() => ({ tips: [] as string[], opened: [] as unknown[] }));
vi.mock('app_a/util/open', () => ({
    popNew: (...opening: unknown[]) => opened.push(opening),
    popTip: (_name: string, { text }: { text: string }) => tips.push(text),
}));

const PICKER = 'app_c-appoint-client-appoint_list-appoint_list';
const PAGE = 'app_c-appoint-client-appoint_page-appoint_page';
const ITEM = 'app_c-appoint-client-appoint_page-appoint_item-appoint_item';
const ROOM = 'school01$cla01';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;

const posts = () => world.single(ClassroomBindStoreC).get(ROOM)!;
const holderOf = (sub: PostKey) => {
    const { master, math, chinese } = classroomsOf(world)[0].teaInfo;
    return { Master: master, Math: math, Chinese: chinese }[sub].npcId;
};
const openPicker = (sub: PostKey) =>
    stage.show(PICKER, { sub, classIdx: 0, currId: holderOf(sub) }) as unknown as AppointList;

beforeAll(async () => {
    stage = await openScreenStage(PICKER, PAGE, ITEM);
});

beforeEach(async () => {
    tips.length = 0;
    opened.length = 0;
    ({ world } = await openSchool());
});

test('a post has to be emptied before another teacher can have it', () => {
    const before = posts().Math;
    const picker = openPicker('Math');
    picker.switch(0);
    expect(tips).toHaveLength(1);
    expect(picker.props.currTea?.id).toBe(holderOf('Math'));

    picker.appoint(false);
    expect(posts().Math).toBeNull();
    expect(picker.props).toMatchObject({ currId: null, select: -1, currTea: undefined });

    const free = picker.props.info.findIndex(({ subject }) => !subject);
    expect(free).toBe(0);
    picker.switch(free);
    picker.appoint(true);
    expect(posts().Math).toBe(before);
});

test('a teacher gets the classroom that was opened', () => {
    openPicker('Math').appoint(false);
    const second = () => world.single(ClassroomBindStoreC).get('school01$cla02')!;
    const holder = classroomsOf(world)[1].teaInfo.math.npcId;
    const picker = stage.show(PICKER, { sub: 'Math', classIdx: 1, currId: holder }) as unknown as AppointList;
    if (holder) picker.appoint(false);
    picker.switch(0);
    picker.appoint(true);
    expect([posts().Math, second().Math]).toEqual([null, expect.any(Number)]);
});

test('a teacher with a subject is refused for another one', () => {
    openPicker('Math').appoint(false);
    const picker = openPicker('Math');
    const busy = picker.props.info.findIndex(({ subject }) => subject);
    picker.switch(busy);
    expect(tips).toEqual(['该老师已经被任命']);
    expect(picker.props.select).toBe(-1);
});

test('only teachers of the classroom can become its class master', () => {
    const [chinese, math] = [holderOf('Chinese'), holderOf('Math')];
    expect(candidatesFor(world, 'Master', 0).map(({ id }) => id)).toEqual([chinese, math]);
    openPicker('Math').appoint(false);
    expect(candidatesFor(world, 'Master', 0).map(({ id }) => id)).toEqual([chinese]);
});

test('a subject without a teacher gets no bonus', () => {
    openPicker('Math').appoint(false);
    vi.spyOn(world.single(AcheveBindClassC), 'getClassInfo').mockReturnValue({ chinese: 10, math: 10 });
    expect(classroomsOf(world)[0]).toMatchObject({ addChinese: 10, addMath: 0 });
});

test('the cards stand four in a line, and the last line is filled up', () => {
    const picker = openPicker('Chinese');
    const shapes = [0, 1, 4, 5, 8].map((count) => {
        picker.props.info = Array.from({ length: count }, () => candidatesFor(world, 'Chinese', 0)[0]);
        return picker.lines.map((line) => line.filter(({ card }) => card).length);
    });
    expect(shapes).toEqual([[], [1], [4], [4, 1], [4, 4]]);
    expect(picker.lines.every((line) => line.length === 4)).toBe(true);
});

test('the classrooms can be scrolled, except while a guide points to one', () => {
    const canScroll = () => findNodeByAttr(stage.show(PAGE).tree, 'scroll_path', 'y')?.realNode?.isScrollElement;
    expect(canScroll()).toBe(true);
    world.single(NewBieStepStorC).middleEaxmStep = 7;
    expect(canScroll()).toBe(false);
});

test('a missing classroom shows its price, and can’t be built without the money', () => {
    const show = (money: number) => {
        world.single(CurrencyStoreC).info = { add: money, cost: 0 };
        const item = stage.show(ITEM, { idx: 5, info: classroomsOf(world)[5] });
        stage.tap(item, '创建教室');
        return stage.texts(item);
    };
    expect(show(0)).toContain('30000');
    expect(opened).toEqual([]);
});

test('looking at the classrooms changes nothing in the school', () => {
    const { stuNum } = world.single(KnowledgeC);
    const before = structuredClone(stuNum);
    classroomsOf(world);
    expect(stuNum).toEqual(before);
});
