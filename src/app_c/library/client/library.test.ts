import { LibraryBooksStorC } from 'app_b/ecs/component/class_store_c';
import { CurrencyStoreC, DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { initLibraryBooks } from 'app_b/ecs/utils/cfg_tool';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { World } from 'zu_utils/util/ecs';
import { onShelves } from './shelf';

vi.mock('app_a/util/open', () => ({ popNew: () => {}, popTip: () => {} }));

const DETAIL = 'app_c-library-client-library_detail-library_detail';
const SHELF_3 = 'school01$lib01$lib01_shujia03';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;

const collected = () => world.single(LibraryBooksStorC).getBooks();
const purse = () => world.single(CurrencyStoreC);
const book = () => [...initLibraryBooks().values()].find(({ shelf_level }) => shelf_level === 3)!;
const open = () => stage.show(DETAIL, { val: book(), islock: false });

beforeAll(async () => {
    stage = await openScreenStage(DETAIL);
});

beforeEach(async () => {
    ({ world } = await openSchool());
});

test('sorts books by shelf and then by price, as numbers', () => {
    const rows = [
        [10, 50],
        [2, 1000],
        [2, 100],
        [2, 50],
        [0, 0],
    ].map(([shelf_level, collect_price]) => ({ shelf_level, collect_price }));
    expect(onShelves(rows as never).map((row) => [row.shelf_level, row.collect_price])).toEqual([
        [2, 50],
        [2, 100],
        [2, 1000],
        [10, 50],
    ]);
});

test('a book is bought once, however often the button is tapped', () => {
    const { id, collect_price } = book();
    const before = purse().hasCurrency();
    const page = open();
    stage.tap(page, String(book().collect_price));
    stage.tap(page, String(book().collect_price));
    expect(collected()).toContain(id);
    expect(purse().hasCurrency()).toBe(before - collect_price);
});

test('a book can’t be collected before its shelf is built', () => {
    const { unlockList } = world.single(DecorationStoreC).info;
    unlockList.splice(unlockList.indexOf(SHELF_3), 1);
    expect(() => stage.tap(open(), '免费')).toThrow();
    expect(stage.texts(open())).toContain('收集条件：解锁书架3');
});

test('the book of the library guide is free', () => {
    world.single(NewBieStepStorC).libraryStep = 5;
    purse().info = { add: 0, cost: 0 };
    const page = stage.show(DETAIL, { val: book(), islock: false, newbiePointer: true });
    stage.tap(page, String(book().collect_price));
    expect(collected()).toContain(book().id);
});
