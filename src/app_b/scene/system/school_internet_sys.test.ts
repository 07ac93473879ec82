import { INTERNET_PLAYTYPE as answers, INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcAttrC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { InterNetBarStateC, InternetPrizeCmdC, OpenInternetCardCmdC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { InternetShowCmdC } from 'app_b/ecs/component/school_show_c';
import { getInternetCfg } from 'app_b/ecs/utils/cfg_tool';
import { type Cell, initCard } from 'app_b/scene/manage/internet_manage';
import { getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { openSchool } from 'content/school/open';
import { loadTables } from 'content/tables/files';
import { beforeAll, describe, expect, it, test } from 'vitest';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity } from 'zu_utils/util/ecs';
import { candidatesFor, drawCard } from './internet_draw';
import { internetMoves } from './internet_play';

const [open, walk, attack, reveal] = internetMoves;
const card = (id: number) => initCard(getInternetCfg().get(id));

/** Creates a board with the teacher on this cell, and these cards face up. */
function table(teacher: Cell, shown: [cell: Cell, id: number][] = [], fields: Partial<InterNetBarC> = {}) {
    const board = Object.assign(new InterNetBarC(), { currIdx: teacher }, fields);
    board.cardList[teacher[0]][teacher[1]] = board.teather;
    for (const [[row, column], id] of shown) board.cardList[row][column] = card(id);
    return board;
}
const at = (board: InterNetBarC, [row, column]: Cell) => board.cardList[row][column]?.id;

/** Returns the ids of the cards from 600 draws. `make` creates the board for each draw. */
const drawn = (make: () => InterNetBarC) => new Set(Array.from({ length: 600 }, () => drawCard(make()).id));
const middle = (fields: Partial<InterNetBarC>) => drawn(() => table([1, 1], [], fields));
/** Turns over cards beside the teacher, who stays in the middle. Returns their ids. */
const openMany = (board: InterNetBarC, count: number) =>
    Array.from({ length: count }, () => {
        board.cardList[1][2] = null;
        open(board, [1, 2]);
        return board.lastCard;
    });

beforeAll(() => void loadTables());

describe('the cards around the teacher', () => {
    it('depend on how near the edge is', () => {
        const around = (cell: Cell) => candidatesFor(table(cell)).length;
        expect([around([0, 3]), around([0, 1]), around([1, 2])]).toEqual([2, 3, 4]);
    });

    it('include students once enemies are beaten, and the third is the last', () => {
        expect(middle({ enemyNum: 1 })).not.toContain(cards.Student);
        expect(middle({ enemyNum: 2 })).toContain(cards.Student);
        expect(drawn(() => table([0, 1], [], { enemyNum: 3 }))).not.toContain(cards.Student);
        expect(drawn(() => table([0, 1], [], { enemyNum: 4 }))).toContain(cards.Student);
        for (const stuNum of [1, 0]) {
            const last = middle({ enemyNum: 2, stuNum });
            expect([last.has(cards.Student), last.has(cards.Student3)]).toEqual([false, true]);
        }
    });

    it('count a drawn student as caught, also if an enemy replaces it', () => {
        const counts = new Set<number>();
        for (let i = 0; i < 600; i++) {
            const board = table([1, 1], [], { enemyNum: 2, stuNum: 1, noEnemy: 4 });
            expect(drawCard(board).id).toBe(cards.Master);
            counts.add(board.stuNum);
        }
        expect(counts).toEqual(new Set([0, 1]));
    });

    it('include no game master or boss after a tunnel or a gate', () => {
        for (const lastCard of [cards.Tunuel, cards.Trans]) {
            const far = middle({ lastCard, rounds: 40, noEnemy: 9 });
            for (const id of [cards.Master, cards.Boss]) expect(far).not.toContain(id);
        }
    });

    it('include no third game master while two wait for their fight, but late in the game the boss', () => {
        const busy = () => Object.assign(new InterNetBarC().cardRounds, { Master: { drawn: 2 } });
        expect(drawn(() => table([1, 1], [], { noEnemy: 9, cardRounds: busy() }))).not.toContain(cards.Master);
        expect(drawn(() => table([1, 1], [], { noEnemy: 9, rounds: 30, cardRounds: busy() }))).toEqual(
            new Set([cards.Boss]),
        );
    });

    it('include sisters, chatterboxes, equipment and viruses only rarely', () => {
        for (let game = 0; game < 60; game++) {
            const came = openMany(table([1, 1]), 30);
            const placesOf = (...ids: number[]) => came.flatMap((id, i) => (ids.includes(id) ? [i] : []));
            const sisters = [-1, ...placesOf(cards.Jie)];
            for (const [i, place] of sisters.entries()) if (i > 0) expect(place - sisters[i - 1]).toBeGreaterThan(10);
            expect(placesOf(cards.Wei).length).toBeLessThanOrEqual(2);
            const equipment = placesOf(cards.Pointer, cards.Ferule);
            expect(equipment.length).toBeLessThanOrEqual(2);
            expect(equipment[0] ?? 10).toBeGreaterThanOrEqual(10);
            expect(placesOf(cards.Virus)[0] ?? 26).toBeGreaterThan(25);
        }
    });
});

describe('moves', () => {
    it('reach the next cards only, but any card from a tunnel', () => {
        const board = table([0, 0]);
        expect([open(board, [2, 2]), open(board, [1, 1]), board.rounds]).toEqual([answers.FAR, answers.FAR, 0]);
        board.lastCard = cards.Tunuel;
        expect([open(board, [2, 2]), board.rounds]).toEqual([answers.OPEN, 1]);
    });

    it('take the teacher onto the card, which does what it says; a flash costs no move', () => {
        const board = table([0, 0], [[[0, 1], cards.Flash]], { lastCard: cards.Flash });
        expect([walk(board, [0, 1]), board.movenNum, board.currIdx]).toEqual([answers.MOVE, 20, [0, 1]]);
        expect([at(board, [0, 0]), at(board, [0, 1])]).toEqual([undefined, 1000]);
        expect([walk(board, [0, 0]), board.currIdx]).toEqual([undefined, [0, 1]]);
    });

    it('win a fight and its place, or lose it and stay', () => {
        const board = table([0, 0], [[[0, 1], cards.Master]]);
        expect([attack(board, [0, 1]), board.teather.blood, board.currIdx]).toEqual([answers.FIGHT, 11, [0, 1]]);
        expect([board.enemyNum, board.rounds, board.movenNum]).toEqual([1, 1, 20]);
        const tired = table([0, 0], [[[0, 1], cards.Master]]);
        tired.teather.blood = 2;
        attack(tired, [0, 1]);
        expect([tired.teather.blood, tired.currIdx, at(tired, [0, 1])]).toEqual([0, [0, 0], cards.Master]);
        expect(attack(table([0, 0]), [0, 0])).toBe(answers.FAR);
    });

    it('count all students as caught when the boss is beaten', () => {
        const board = table([0, 0], [[[0, 1], cards.Boss]], { stuNum: 2, addStuNum: 1 });
        attack(board, [0, 1]);
        expect([board.stuNum, board.addStuNum]).toEqual([0, 1]);
    });

    it('let the teacher choose one of the cards that were revealed', () => {
        const board = table([1, 1], [[[0, 1], cards.ObstaCle]], { lastCard: cards.Insight });
        const hidden = [
            [1, 0],
            [1, 2],
            [2, 1],
        ];
        expect([reveal(board, [1, 1]), board.insight, board.rounds]).toEqual([answers.INSIFHT, hidden, 0]);
        expect(at(board, [1, 0])).toBe(cards.Master);
        board.cardList[1][2] = card(cards.Student);
        walk(board, [1, 2]);
        expect([board.lastCard, board.addStuNum]).toEqual([cards.Student, 1]);
        expect([at(board, [1, 0]), at(board, [2, 1]), at(board, [0, 1])]).toEqual([
            undefined,
            undefined,
            cards.ObstaCle,
        ]);
    });

    it('remove obstacles and end the effect of a virus after some time', () => {
        const { rounds } = card(cards.ObstaCle);
        const board = table([1, 1], [[[3, 3], cards.ObstaCle]]);
        board.limit = [{ cell: [3, 3], left: rounds, id: cards.ObstaCle, attack: 0 }];
        openMany(board, rounds);
        expect(at(board, [3, 3])).toBe(cards.ObstaCle);
        openMany(board, 1);
        expect(at(board, [3, 3])).toBeUndefined();

        const weak = table([0, 1], [[[1, 1], cards.Virus]], { lastCard: cards.Insight });
        walk(weak, [1, 1]);
        expect(weak.teather.aggressivity).toBe(2);
        openMany(weak, card(cards.Virus).rounds + 1);
        expect(weak.teather.aggressivity).toBe(3);
    });
});

test('a teacher brings students from the café, and a restart remembers them but not the game', async () => {
    const begin = async (save?: Map<string, unknown>) => {
        const school = await openSchool({ save });
        const { world } = school;
        const teachers = getAllNpcEntityId(NpcType.tea, world.fetchData(Entity, NpcTypeC));
        const uname = world.single(PreferbEntytyIndex).getUnameByEntry(teachers.at(-1)!)!;
        const students = () =>
            [...world.single(NpcStoreC).getNpcMap().keys()].filter((name) => name.includes('student'));
        const attribute = (name: string) => world.fetchData(Entity, NpcAttrC).get(teachers.at(-1)!)!.getAttr(name);
        return { ...school, teacher: teachers.at(-1)!, uname, students, attribute };
    };
    const school = await begin();
    const game = school.world.single(InterNetBarStateC);
    const board = school.world.single(InterNetBarC);
    game.game_state = 'start';
    expect(board.teaId).toBe(0);
    game.teaId = school.teacher;
    game.game_state = 'start';
    expect(at(board, board.currIdx)).toBe(1000);

    const before = school.students();
    const cell: Cell = [board.currIdx[0], board.currIdx[1] ^ 1];
    board.cardList[cell[0]][cell[1]] = card(cards.Student);
    Object.assign(board, { lastCard: cards.Insight, addStuNum: 2 });
    school.world.single(OpenInternetCardCmdC).info = { idx: cell, state: 1 };
    expect(school.world.single(InternetShowCmdC).cardState).toBe(answers.MOVE);
    school.world.single(InternetPrizeCmdC).info = { teacher: school.uname, exp: 30, students: 0 };
    game.game_state = 'end';
    game.game_state = 'end';
    expect(school.students()).toHaveLength(before.length + 3);
    expect([school.attribute('level'), school.attribute('exp')]).toEqual([2, 0]);
    school.run(2);

    const again = await begin(school.save);
    expect(again.students()).toEqual(school.students());
    expect([again.attribute('level'), again.attribute('exp')]).toEqual([2, 0]);
    expect(again.world.single(InterNetBarStateC).teaId).toBeUndefined();
});
