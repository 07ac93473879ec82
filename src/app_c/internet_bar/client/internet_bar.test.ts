import { INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcDestroyCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcAttrC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { InterNetBarStateC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { getInternetCfg } from 'app_b/ecs/utils/cfg_tool';
import { type Cell, initCard } from 'app_b/scene/manage/internet_manage';
import { InternetBarShowSys } from 'app_c/ecs/system/internetbar_show_sys';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { Widget } from 'zu_gui/widget/widget';
import { Entity, type World } from 'zu_utils/util/ecs';
import type { InternetBarPage } from './internet_bar';

const { tips, opened, video } = vi.hoisted(() => ({
    tips: [] as string[],
    opened: [] as string[],
    video: { end: (_isWatched: boolean) => {} },
}));
vi.mock('app_a/util/open', () => ({
    popNew(name: string) {
        opened.push(name.slice(name.lastIndexOf('-') + 1));
        return { widget: show(name) };
    },
    popTip: (_name: string, { text }: { text: string }) => tips.push(text),
}));
vi.mock('app_a/ad/ad', () => ({
    AdManage: {
        async loadAd(_kind: string, onLoaded: (isReady: boolean) => void, onResult: typeof video.end) {
            onLoaded(true);
            video.end = onResult;
        },
        showAd: async () => {},
    },
}));
vi.mock('zu_common/gateway/index', () => ({ GateWay: { request: async () => {} } }));

const TABLE = 'app_c-internet_bar-client-internet_bar';
const OVER = 'app_c-internet_bar-client-internet_over-internet_over';
const OFFER = 'app_c-internet_bar-client-internet_ad-internet_ad';

let screens: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
let table: InternetBarPage;
let board: InterNetBarC;

const closed: string[] = [];
Widget.prototype.ok = function (this: Widget) {
    closed.push(this.name);
};
const pages = new Map<string, Widget>();
const show = (name: string) => {
    const page = screens.show(name);
    pages.set(name, page);
    page.attach();
    return page;
};
/** Places the teacher at [0, 0] and the given cards in their cells. All other cards lie face down. */
const deal = (...around: [cell: Cell, id: number][]) => {
    board.cardList = [0, 1, 2, 3].map(() => [null, null, null, null]);
    board.cardList[0][0] = board.teather;
    board.currIdx = [0, 0];
    for (const [[row, column], id] of around) board.cardList[row][column] = initCard(getInternetCfg().get(id));
    table.initCardData(board);
    table.paint();
};
const tap = (cell: Cell, time = 3000) => {
    table.openCard(cell);
    screens.stage.pass(time);
};
const read = () => {
    vi.advanceTimersByTime(1500);
    screens.stage.pass(1000);
};

beforeAll(async () => {
    screens = await openScreenStage(TABLE, OVER, OFFER);
});

beforeEach(async () => {
    ({ world } = await openSchool());
    world.registerSystem('internetBarShowSys', new InternetBarShowSys());
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    board = world.single(InterNetBarC);
    table = show(TABLE) as unknown as InternetBarPage;
    tips.length = opened.length = closed.length = 0;
});

afterEach(() => {
    table.destroy();
    vi.useRealTimers();
});

describe('the table', () => {
    it('turns one card after the other, and only beside the teacher', () => {
        deal([[1, 0], cards.ObstaCle]);
        tap([2, 2]);
        tap([0, 0]);
        tap([1, 0]);
        expect([tips.splice(0), board.rounds]).toEqual([['请点击相邻的卡牌', '请点击相邻的卡牌'], 0]);
        tap([0, 1], 100);
        tap([0, 1], 100);
        expect([tips, board.rounds]).toEqual([['你点的太快了'], 1]);
    });

    it('lets the teacher step onto a card that has been read, and waits before one that blocks the way', () => {
        const dice = vi.spyOn(Math, 'random');
        for (const [chance, id, place] of [
            [0, cards.ObstaCle, [0, 0]],
            [0.99, cards.Mould, [0, 1]],
        ] as const) {
            deal();
            dice.mockReturnValue(chance);
            tap([0, 1]);
            expect([board.lastCard, board.currIdx, table.dirty]).toEqual([id, [0, 0], false]);
            read();
            expect([board.currIdx, table.dirty]).toEqual([place, true]);
        }
        dice.mockRestore();
    });

    it('says what a card does to the teacher', () => {
        deal();
        const shown = () => table.props.des;
        expect(shown()).toBe('抓学生');
        tap([0, 1], 100);
        expect(shown()).not.toMatch(/X|抓学生/);
    });

    it('ends with the last student or the boss', () => {
        for (const id of [cards.Student3, cards.Boss]) {
            deal([[0, 1], id]);
            Object.assign(board, { lastCard: cards.Insight, stuNum: 0 });
            tap([0, 1]);
        }
        expect(opened).toEqual(['internet_over', 'internet_over']);
    });

    it('offers to go on where the moves or the health are used up, also beside the last student', () => {
        deal([[0, 1], cards.Student3]);
        Object.assign(board, { lastCard: cards.Insight, movenNum: 1 });
        tap([0, 1]);
        deal([[0, 1], cards.Boss]);
        board.teather.blood = 2;
        tap([0, 1]);
        expect(opened).toEqual(['internet_ad', 'internet_ad']);
        expect([board.teather.blood, board.movenNum]).toEqual([0, 0]);

        const offer = pages.get(OFFER)!;
        screens.tap(offer, '恢复血量');
        video.end(false);
        expect([board.teather.blood, closed]).toEqual([0, []]);
        screens.tap(offer, '恢复血量');
        video.end(true);
        expect([board.teather.blood, board.movenNum, closed]).toEqual([13, 10, [OFFER]]);
    });

    it('shows what a game has brought that the last move won, also after a video', () => {
        deal([[0, 1], cards.Student3]);
        Object.assign(board, { lastCard: cards.Insight, movenNum: 1, stuNum: 0 });
        tap([0, 1]);
        screens.tap(pages.get(OFFER)!, '恢复血量');
        video.end(true);
        expect([opened, closed]).toEqual([['internet_ad', 'internet_over'], [OFFER]]);
    });

    it('a gate moves the teacher to a card that lies face down', () => {
        const all = [0, 1, 2, 3].flatMap((row) => [0, 1, 2, 3].map((column): Cell => [row, column]));
        deal(...all.slice(1).map((cell): [Cell, number] => [cell, cards.Master]), [[0, 1], cards.Trans]);
        board.lastCard = cards.Trans;
        tap([0, 1], 500);
        // The teacher's old place is the only one that lies face down.
        expect(board.cardList[0][0]).not.toBeNull();
        expect(table.dirty).toBe(false);
    });

    it('needs a teacher', () => {
        world.single(InterNetBarStateC).teaId = undefined;
        world.single(NpcDestroyCmdC).info = { npcType: NpcType.tea };
        table.destroy();
        table = show(TABLE) as unknown as InternetBarPage;
        expect([closed, world.single(InterNetBarStateC).teaId]).toEqual([[TABLE], undefined]);
    });
});

describe('the result', () => {
    const students = () =>
        [...world.single(NpcStoreC).getNpcMap().values()].filter((type) => type === NpcType.stu).length;
    const exp = () => world.fetchData(Entity, NpcAttrC).get(board.teaId)?.getAttr('exp') ?? 0;

    it('teaches the teacher at once, and brings the students when the player has seen it', () => {
        const before = students();
        Object.assign(board, { stuNum: 1, addStuNum: 2 });
        const result = show(OVER);
        expect(screens.texts(result)).toEqual(expect.arrayContaining(['恭喜，抓到', '2']));
        expect([exp(), students()]).toEqual([20, before]);
        screens.tap(result, '确认');
        expect([students(), closed]).toEqual([before + 2, [TABLE, OVER]]);
    });

    it('has nothing to show when nobody was caught', () => {
        show(OVER);
        expect([exp(), closed]).toEqual([0, [TABLE, OVER]]);
        expect(world.single(InterNetBarStateC).teaId).toBeUndefined();
    });
});
