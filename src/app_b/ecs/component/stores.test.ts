import { save_con } from 'app_a/cmd/data_con';
import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { expect, test } from 'vitest';
import { cfgMgr } from 'zu_utils/util/cfg';
import { type ModifyEvent, type Single, World } from 'zu_utils/util/ecs';
import { ClassroomBindStoreC, ClassStateC, LibraryBooksStorC } from './class_store_c';
import { ByUsedC, LineUpC } from './lineup_fun_c';
import { NpcExpressionCmdC } from './npc_cmd_c';
import { NpcAchievementC, NpcMoodC } from './npc_fun_c';
import { NpcStoreC } from './npc_store_c';
import { BehaviorUseTime } from './school_fun_c';
import { TeacherLeveupShowC } from './school_show_c';
import { CurrencyStoreC, DecorationStoreC, FlyersC, MarketMoneyC, SchoolLevelC, StarStoreC } from './school_store_c';

/** Returns a list that collects the names of changed fields, in the order of the notifications. */
function recordChanges<S extends object>(single: S): string[] {
    const world = new World();
    world.registerSingle(single);
    const fields: string[] = [];
    const store = world.fetchSingle(single.constructor as new () => S) as Single<S>;
    store.addModifyListener(({ field }: ModifyEvent) => fields.push(field));
    return fields;
}

test('amounts of money are rounded to a tenth, then down to whole coins', () => {
    const money = new CurrencyStoreC();
    const events = recordChanges(money);
    for (const nothing of [0, Number.NaN, undefined as unknown as number]) money.changeMoney(nothing);
    expect([events, money.info]).toEqual([[], { add: 3000, cost: 0 }]);
    money.changeMoney(0.94);
    expect(money.info.add).toBe(3000);
    money.changeMoney(0.96);
    money.changeMoney(200, false);
    expect([money.info, money.hasCurrency(), events.length]).toEqual([{ add: 3001, cost: 200 }, 2801, 3]);
});

test('building adds nodes or raises their levels, and locks are only added to the tree', () => {
    const decoration = new DecorationStoreC();
    const { info } = decoration;
    const events = recordChanges(decoration);
    info.tipsList.push('school01$lib01lock');
    decoration.addListData('school01$can01lock', 'p_can01_lock', true);
    expect([info.unlockList, info.decorationLevel.size, info.completed]).toEqual([[], 0, 1]);

    const seats = new Map([['school01$can01$can01_table', 'cantable']]);
    const tips = new Map([
        ['school01$lib01lock', 'school01$sho01lock'],
        ['nowhere', ''],
    ]);
    decoration.areaRoomLockSuccess('school01$can01', 'can01', seats, tips, 'school01$can01lock');
    decoration.facilitiesLockSuccess('school01$can01$can01_table', 'cantable_2', 2);
    decoration.facilitiesLockSuccess('school01$cla01$cla01_lockers', 'p_cla01_lockers', 1);
    expect(info).toEqual({
        unlockList: ['school01$can01', 'school01$can01$can01_table', 'school01$cla01$cla01_lockers'],
        decorationLevel: new Map([
            ['school01$can01', 1],
            ['school01$can01$can01_table', 2],
            ['school01$cla01$cla01_lockers', 1],
        ]),
        nodeTree: new Map([
            ['school01$can01', 'can01'],
            ['school01$can01$can01_table', 'cantable_2'],
            ['school01$cla01$cla01_lockers', 'p_cla01_lockers'],
        ]),
        tipsList: ['school01$sho01lock'],
        completed: 5,
    });
    expect(events.length).toBe(5);
});

test('flyers: none are added at the limit, and there are never fewer than 0', () => {
    const flyers = new FlyersC();
    const after = (held: number, ...change: [number, boolean?]) => {
        flyers.totalNum = held;
        return [flyers.changeTotal(...change), flyers.totalNum, flyers.recruitNum];
    };
    expect([after(48, 1), after(47, 1), after(40, 15)]).toEqual([
        [false, 48, 0],
        [true, 48, 0],
        [true, 55, 0],
    ]);
    expect([after(2, 3, false), after(5, 3, false)]).toEqual([
        [false, 0, 0],
        [true, 2, 1],
    ]);
});

test('stores notify their listeners of the expected fields, in order', () => {
    const shop = new MarketMoneyC();
    const stars = new StarStoreC();
    const level = new SchoolLevelC();
    const posts = new ClassroomBindStoreC();
    const strikes = new ClassStateC();
    const [ofShop, ofStars, ofLevel, ofPosts, ofStrikes] = [shop, stars, level, posts, strikes].map(recordChanges);

    shop.addMoney(5);
    shop.addMoney(5);
    expect(ofShop).toEqual(['show', 'colletMoney', 'colletMoney']);

    stars.addTotal(4);
    stars.addTotal(3);
    expect([stars.totalStars, ofStars]).toEqual([5, []]);
    stars.totalStars = 5;
    expect(ofStars).toEqual(['totalStars']);

    level.updateLevel(1);
    expect(ofLevel).toEqual([]);

    posts.set('school01$cla03', 'Master', 2);
    posts.set('school01$lib01', 'Master', 2);
    expect([ofPosts, posts.get('school01$lib01')]).toEqual([['state', 'listenInfo'], undefined]);

    strikes.setClassMap('school01$cla05', 'stop_class');
    strikes.setClassMap('school01$cla02', 'stop_class');
    strikes.resetClassMap();
    expect([strikes.roomList, ofStrikes]).toEqual([
        ['school01$cla02', 'school01$cla05'],
        ['info', 'info', 'roomList'],
    ]);
});

test('the roster counts all characters except visitors', () => {
    const roster = new NpcStoreC();
    const events = recordChanges(roster);
    roster.setNpcMap('school01$p_mod_money1', NpcType.rew);
    expect(events).toEqual([]);
    roster.setNpcMap('student', NpcType.stu);
    roster.setEnrolmentMap('student');
    roster.setNpcMap('student', NpcType.stu);
    expect([roster.getAllNpcNum(), roster.checkEnrolmentMap('student')]).toEqual([1, true]);

    roster.npcNum.get(NpcType.rew)?.push(1, 2);
    roster.remove('school01$p_mod_money1', 1);
    roster.remove('nobody', 1);
    expect([roster.npcNum.get(NpcType.rew), events.length]).toEqual([[2], 3]);
});

test('books: only locked ones can be unlocked, and a borrowing cycle has five turns', () => {
    const books = new LibraryBooksStorC();
    books.lockBookList = [1, 2];
    books.setBooks(3);
    books.setBooks(2);
    books.setBooks(2);
    expect([books.getBooks(), books.getLockBookList(), books.lockState]).toEqual([[2], [1], false]);
    books.setBooks(1);
    expect([books.getBooks(), books.lockState]).toEqual([[2, 1], true]);
    for (let i = 0; i < 5; i++) books.recordCount();
    expect(books.getCount()).toBe(1);
});

test('characters: moods stay between 0 and 100, gains add up, entity 0 shows no expression', () => {
    const mood = new NpcMoodC(90);
    mood.setMood(30);
    expect(mood.getMood()).toBe(100);
    mood.setMood(-130);
    expect(mood.getMood()).toBe(0);

    const points = new NpcAchievementC();
    points.addInfo('Chinese', 5);
    points.addInfo('Chinese', 4);
    expect([points.getInfo('Chinese'), points.noticeAttr()]).toEqual([9, { key: 'Chinese', value: 4 }]);

    const expression = new NpcExpressionCmdC();
    const events = recordChanges(expression);
    expression.setExpression(0, 'happy');
    expression.setExpression(3, 'angry', true);
    expect([events.length, expression.getExpression()]).toEqual([1, { eid: 3, state: 'angry', addMood: true }]);
});

test('queues report their free facilities', () => {
    const line = new LineUpC();
    line.byUsedMap = new Map([
        [1, 0],
        [2, 2],
    ]);
    expect([line.remaining(), line.randomuBysed()]).toEqual([1, 2]);
    line.byUsedMap.set(2, 0);
    expect([line.remaining(), line.randomuBysed()]).toEqual([0, undefined]);
    line.reset();
    expect(line.remaining()).toBe(2);

    const facility = new ByUsedC();
    const fullWith = (users: number[]) => Object.assign(facility, { users }).isFull();
    expect([fullWith([]), fullWith([5, 0]), fullWith([5, 7])]).toEqual([false, false, true]);
});

test('use times are computed from the built facilities', () => {
    cfgMgr.setArr(behavior_duration._$info.name, [
        new behavior_duration({ id: 1, cfgState: 'paycost_used', duration: 8.3 }),
        new behavior_duration({ id: 2, cfgState: 'idle', duration: 0 }),
    ]);
    const levels = [1, 2, 3].map((level) => ({
        id: level,
        level,
        room: 'school01$fin01',
        uname: '',
        pid: 'fintable',
        attribute: [
            { k: 'regTime', v: -0.1 * level },
            { k: 'mood', v: 5 },
        ],
    }));
    cfgMgr.setArr(
        FacilitiesCfg._$info.name,
        levels.map((row) => new FacilitiesCfg(row)),
    );

    const world = new World();
    const decoration = new DecorationStoreC();
    world.registerSingle(decoration);
    save_con.world = world;
    decoration.areaRoomLockSuccess('school01$fin01', 'fin01', new Map([['school01$fin01$fin01_table', 'fintable']]));
    decoration.facilitiesLockSuccess('school01$fin01$fin01_table', 'fintable_2', 2);

    const times = new BehaviorUseTime();
    expect([times.getTime('paycost_used'), times.getTime('idle')]).toEqual([8000, undefined]);
    times.addFacility(new FacilitiesCfg(levels[2]));
    expect(times.getTime('paycost_used')).toBe(7700);
});

test('the left button shows with the first message and hides after the last', () => {
    const messages = new TeacherLeveupShowC();
    const seen = recordChanges(messages);
    messages.addMsg('first');
    messages.addMsg('second');
    expect([seen.length, messages.showOrHideState]).toEqual([1, 'show']);
    expect([messages.getFirstMsg(), messages.showOrHideState]).toEqual(['first', 'show']);
    expect([messages.getFirstMsg(), messages.showOrHideState]).toEqual(['second', 'hide']);
    expect([messages.getFirstMsg(), seen.length]).toEqual([undefined, 3]);
});
