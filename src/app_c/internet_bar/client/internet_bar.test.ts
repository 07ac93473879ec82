import { INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcDestroyCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { InterNetBarStateC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { getInternetCfg } from 'app_b/ecs/utils/cfg_tool';
import { type Cell, initCard } from 'app_b/scene/manage/internet_manage';
import { InternetBarShowSys } from 'app_c/ecs/system/internetbar_show_sys';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { World } from 'zu_utils/util/ecs';
import type { InternetBarPage } from './internet_bar';

const { tips, opened, video } = vi.hoisted(() => ({
    tips: [] as string[],
    opened: [] as string[],
    video: { end: (_isWatched: boolean) => {} },
}));
vi.mock('app_a/util/open', () => ({
    popNew: (name: string) => opened.push(name.slice(name.lastIndexOf('-') + 1)),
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
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, playSound: () => {} }));
vi.mock('zu_common/gateway/index', () => ({ GateWay: { request: async () => {} } }));

const TABLE = 'app_c-internet_bar-client-internet_bar';
const OVER = 'app_c-internet_bar-client-internet_over-internet_over';
const OFFER = 'app_c-internet_bar-client-internet_ad-internet_ad';

let screens: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
let table: InternetBarPage;
let board: InterNetBarC;

const show = (name: string) => {
    const page = screens.show(name);
    page.ok = vi.fn();
    return page;
};
/** The teacher stands in the corner, beside these cards. */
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

beforeAll(async () => {
    screens = await openScreenStage(TABLE, OVER, OFFER);
});

afterEach(() => void table.destroy());

beforeEach(async () => {
    ({ world } = await openSchool());
    world.registerSystem('internetBarShowSys', new InternetBarShowSys());
    board = world.fetchData(InterNetBarC).data;
    table = show(TABLE) as unknown as InternetBarPage;
    tips.length = opened.length = 0;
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

    it('lets the teacher step on at once when the card has been read', () => {
        deal();
        board.lastCard = cards.Tunuel;
        tap([0, 1]);
        expect(board.currIdx).toEqual([0, 0]);
        tap([0, 1]);
        expect([board.currIdx, board.movenNum <= 20]).toEqual([[0, 1], true]);
    });

    it('ends with the last student, even on the last move', () => {
        deal([[0, 1], cards.Student3]);
        Object.assign(board, { insight: [[0, 1]], movenNum: 1, stuNum: 1 });
        tap([0, 1]);
        expect([opened, board.movenNum]).toEqual([['internet_over'], 0]);
    });

    it('offers to go on where the moves or the health are used up', () => {
        deal([[0, 1], cards.Bread]);
        board.movenNum = 1;
        tap([0, 1]);
        deal([[0, 1], cards.Boss]);
        board.teather.blood = 2;
        tap([0, 1]);
        expect(opened).toEqual(['internet_ad', 'internet_ad']);

        const offer = show(OFFER);
        screens.tap(offer, '恢复血量');
        video.end(false);
        expect([board.teather.blood, board.movenNum]).toEqual([0, 0]);
        screens.tap(offer, '恢复血量');
        video.end(true);
        expect([board.teather.blood, board.movenNum, vi.mocked(offer.ok!).mock.calls.length]).toEqual([13, 10, 1]);
    });

    it('leads through a gate only where a card lies face down', () => {
        const all = [0, 1, 2, 3].flatMap((row) => [0, 1, 2, 3].map((column): Cell => [row, column]));
        deal(...all.slice(1).map((cell): [Cell, number] => [cell, cards.Master]), [[0, 1], cards.Trans]);
        board.lastCard = cards.Trans;
        tap([0, 1], 500);
        // Where the teacher came from lies face down again.
        expect(board.cardList[0][0]).not.toBeNull();
        expect(table.dirty).toBe(false);
    });

    it('takes along who was found when the player leaves', () => {
        table.close();
        expect([opened, vi.mocked(table.ok!).mock.calls.length]).toEqual([[], 1]);
        deal([[0, 1], cards.Student3]);
        Object.assign(board, { insight: [[0, 1]], stuNum: 2 });
        tap([0, 1], 100);
        table.close();
        show(OVER);
        screens.stage.pass(1000);
        expect(opened).toEqual(['internet_over']);
    });

    it('needs a teacher', () => {
        world.fetchData(InterNetBarStateC).data.teaId = undefined;
        world.fetchData(NpcDestroyCmdC).data.info = { npcType: NpcType.tea };
        table.destroy();
        table = show(TABLE) as unknown as InternetBarPage;
        expect(tips).toEqual(['还没有老师，谁去网吧找学生呢？']);
        expect(world.fetchData(InterNetBarStateC).data.teaId).toBeUndefined();
    });
});

describe('the result', () => {
    const pupils = () =>
        [...world.fetchData(NpcStoreC).data.getNpcMap().values()].filter((type) => type === NpcType.stu);

    it('brings the students who were found to the school, once, and closes the table', () => {
        const before = pupils().length;
        Object.assign(board, { stuNum: 1, addStuNum: 2 });
        const result = show(OVER);
        expect(screens.texts(result)).toEqual(expect.arrayContaining(['恭喜，抓到', '2', '经验+20']));
        screens.tap(result, '确认');
        expect(pupils()).toHaveLength(before + 2);
        expect([result, table].map(({ ok }) => vi.mocked(ok!).mock.calls.length)).toEqual([1, 1]);
    });

    it('has nothing to show when nobody was found', () => {
        const before = pupils().length;
        show(OVER);
        expect([tips, pupils().length]).toEqual([['一个也没找到，下次再来吧！'], before]);
    });
});
