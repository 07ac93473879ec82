import { INTERNET_PLAYTYPE as answers, INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcAttrC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { InterNetBarStateC, OpenInternetCardCmdC } from 'app_b/ecs/component/school_cmd_c';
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

/** A table with the teacher here, and these cards face up. */
function table(teacher: Cell, shown: [cell: Cell, id: number][] = [], fields: Partial<InterNetBarC> = {}) {
    const board = Object.assign(new InterNetBarC(), { currIdx: teacher }, fields);
    board.cardList[teacher[0]][teacher[1]] = board.teather;
    for (const [[row, column], id] of shown) board.cardList[row][column] = card(id);
    return board;
}
const at = (board: InterNetBarC, [row, column]: Cell) => board.cardList[row][column]?.id;

/** Draws until each card that can come has come. */
const drawn = (make: () => InterNetBarC) => new Set(Array.from({ length: 400 }, () => drawCard(make()).id));

beforeAll(() => void loadTables());

describe('what lies around the teacher', () => {
    it('depends on how near the edge is', () => {
        const around = (cell: Cell) => candidatesFor(table(cell)).length;
        expect([around([0, 3]), around([0, 1]), around([1, 2])]).toEqual([2, 3, 4]);
    });

    it('holds students once two enemies are beaten, and the third is the last', () => {
        expect(drawn(() => table([1, 1], [], { enemyNum: 1 }))).not.toContain(cards.Student);
        expect(drawn(() => table([1, 1], [], { enemyNum: 2 }))).toContain(cards.Student);
        const last = drawn(() => table([1, 1], [], { enemyNum: 2, stuNum: 1 }));
        expect([last.has(cards.Student), last.has(cards.Student3)]).toEqual([false, true]);
    });

    it('spares the teacher enemies and obstacles behind a tunnel, and a third game master', () => {
        const far = drawn(() => table([1, 1], [], { lastCard: cards.Tunuel, rounds: 40, noEnemy: 9 }));
        for (const id of [cards.Master, cards.Boss, cards.ObstaCle]) expect(far).not.toContain(id);
        const masters: [Cell, number][] = [0, 1].map((row) => [[row, 0], cards.Master]);
        expect(drawn(() => table([1, 1], masters, { noEnemy: 9 }))).not.toContain(cards.Master);
        expect(drawn(() => table([1, 1], masters, { noEnemy: 9, rounds: 30 }))).toEqual(new Set([cards.Boss]));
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
    });

    it('find a student who was turned over once the teacher is there', () => {
        let board = table([1, 1]);
        while (board.lastCard !== cards.Student) {
            board = table([1, 1], [], { enemyNum: 2 });
            open(board, [1, 2]);
        }
        expect([board.stuNum, board.addStuNum]).toEqual([3, 0]);
        walk(board, [1, 2]);
        expect([board.stuNum, board.addStuNum, board.enemyNum]).toEqual([2, 1, 0]);
    });

    it('win a fight and its place, or lose it and stay', () => {
        const board = table([0, 0], [[[0, 1], cards.Master]]);
        expect([attack(board, [0, 1]), board.teather.blood, board.currIdx]).toEqual([answers.FIGHT, 11, [0, 1]]);
        const tired = table([0, 0], [[[0, 1], cards.Master]]);
        tired.teather.blood = 2;
        attack(tired, [0, 1]);
        expect([tired.teather.blood, tired.currIdx, at(tired, [0, 1])]).toEqual([0, [0, 0], cards.Master]);
        expect(attack(table([0, 0]), [0, 0])).toBe(answers.FAR);
    });

    it('free all students who are left when the boss is beaten', () => {
        const board = table([0, 0], [[[0, 1], cards.Boss]], { stuNum: 2, addStuNum: 1 });
        attack(board, [0, 1]);
        expect([board.stuNum, board.addStuNum]).toEqual([0, 3]);
    });

    it('let the teacher choose one of the cards that were revealed', () => {
        const board = table([1, 1], [[[0, 1], cards.ObstaCle]], { lastCard: cards.Insight, enemyNum: 2, stuNum: 1 });
        expect([reveal(board, [1, 1]), board.insight]).toEqual([
            answers.INSIFHT,
            [
                [1, 0],
                [1, 2],
                [2, 1],
            ],
        ]);
        expect([at(board, [1, 0]), at(board, [1, 2])]).toEqual([cards.Master, cards.Student3]);
        walk(board, [1, 2]);
        expect([board.lastCard, board.stuNum, board.addStuNum]).toEqual([cards.Student3, 0, 1]);
        expect([at(board, [1, 0]), at(board, [2, 1]), at(board, [0, 1])]).toEqual([
            undefined,
            undefined,
            cards.ObstaCle,
        ]);
    });

    it('wait for chairs to be cleared, and never wall the teacher in', () => {
        const { rounds } = card(cards.ObstaCle);
        const obstacle = (cell: Cell) => ({ cell, left: rounds, id: cards.ObstaCle, attack: 0 });
        const board = table([3, 3], [[[0, 0], cards.ObstaCle]], { limit: [obstacle([0, 0])] });
        for (let i = 0; i <= rounds; i++) {
            expect(at(board, [0, 0])).toBe(cards.ObstaCle);
            board.cardList[3][2] = null;
            open(board, [3, 2]);
        }
        expect(at(board, [0, 0])).toBeUndefined();

        const sides: Cell[] = [
            [0, 1],
            [1, 0],
        ];
        const trap = table(
            [2, 2],
            [[[0, 0], cards.Trans], ...sides.map((side): [Cell, number] => [side, cards.ObstaCle])],
        );
        trap.limit = sides.map(obstacle);
        walk(trap, [0, 0]);
        expect(sides.map((side) => at(trap, side))).toEqual([undefined, cards.ObstaCle]);
    });

    it('give back the strength that a virus took', () => {
        const board = table([0, 0], [[[0, 1], cards.Virus]], { insight: [[0, 1]] });
        walk(board, [0, 1]);
        expect(board.teather.aggressivity).toBe(2);
        for (let i = 0; i <= card(cards.Virus).rounds; i++) {
            board.cardList[1][1] = null;
            open(board, [1, 1]);
        }
        expect(board.teather.aggressivity).toBe(3);
    });
});

test('a teacher brings students from the café, and a restart remembers them but not the game', async () => {
    const begin = async (save?: Map<string, unknown>) => {
        const school = await openSchool({ save });
        const { world } = school;
        const data = <T extends object>(Single: new () => T) => world.fetchData(Single).data as T;
        const teachers = getAllNpcEntityId(NpcType.tea, world.fetchData(Entity, NpcTypeC));
        const uname = data(PreferbEntytyIndex).getUnameByEntry(teachers.at(-1)!)!;
        const students = () => [...data(NpcStoreC).getNpcMap().keys()].filter((name) => name.includes('student'));
        const attribute = (name: string) => world.fetchData(Entity, NpcAttrC).get(teachers.at(-1)!)!.getAttr(name);
        return { ...school, data, teacher: teachers.at(-1)!, uname, students, attribute };
    };
    const school = await begin();
    const game = school.data(InterNetBarStateC);
    const board = school.data(InterNetBarC);
    game.game_state = 'start';
    expect(board.teaId).toBe(0);
    game.teaId = school.teacher;
    game.game_state = 'start';
    expect(at(board, board.currIdx)).toBe(1000);

    const before = school.students();
    const cell: Cell = [board.currIdx[0], board.currIdx[1] ^ 1];
    board.cardList[cell[0]][cell[1]] = card(cards.Boss);
    school.data(OpenInternetCardCmdC).info = { idx: cell, state: 2 };
    expect(school.data(InternetShowCmdC).cardState).toBe(answers.FIGHT);
    game.game_state = 'end';
    game.game_state = 'end';
    expect(school.students()).toHaveLength(before.length + 3);
    expect([school.attribute('level'), school.attribute('exp')]).toEqual([2, 0]);
    school.run(2);

    const again = await begin(school.save);
    expect(again.students()).toEqual(school.students());
    expect([again.attribute('level'), again.attribute('exp')]).toEqual([2, 0]);
    expect(again.data(InterNetBarStateC).teaId).toBeUndefined();
});
