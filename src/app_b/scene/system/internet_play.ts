import { INTERNET_PLAYTYPE as answers, INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import type { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { getInternetCfg } from 'app_b/ecs/utils/cfg_tool';
import {
    type Cell,
    type EffectName,
    type InternetCardInfo,
    InternetManage,
    initCard,
} from 'app_b/scene/manage/internet_manage';
import { asStudent, candidatesFor, drawCard, FREE_OPEN, STUDENTS } from './internet_draw';

// The moves of the internet café's game. Each tells what there is to see of it, or nothing.

const isSame = ([row, column]: Cell, [otherRow, otherColumn]: Cell) => row === otherRow && column === otherColumn;
const isNear = ([row, column]: Cell, [otherRow, otherColumn]: Cell) =>
    Math.abs(row - otherRow) + Math.abs(column - otherColumn) === 1;
const cardAt = ({ cardList }: InterNetBarC, [row, column]: Cell) => cardList[row][column];
const put = ({ cardList }: InterNetBarC, [row, column]: Cell, card: InternetCardInfo | null) => {
    cardList[row][column] = card;
};

const places: Cell[] = [0, 1, 2, 3].flatMap((row) => [0, 1, 2, 3].map((column): Cell => [row, column]));
const placesAround = (cell: Cell) => places.filter((place) => isNear(place, cell));

/** Works out what the card will do to the teacher who steps onto it. */
function calculationBuff(board: InterNetBarC, card: InternetCardInfo, cell: Cell) {
    board.internetArg = InternetManage[card.func as EffectName]({
        curr: { ...board.teather },
        ene: { ...card },
        buffValue: [],
        idx: [...cell],
        limit: board.limit,
        moveNum: board.movenNum,
        stuNum: board.addStuNum,
    });
}

/** Obstacles that were there long enough go, and the teacher gets back what a weakness took. */
function ageTimedCards(board: InterNetBarC) {
    const over = board.limit.filter(({ left }) => left <= 0);
    board.limit = board.limit.filter(({ left }) => left > 0);
    for (const timed of board.limit) timed.left--;
    for (const { id, cell, attack } of over) {
        if (id === cards.ObstaCle) put(board, cell, null);
        else board.teather.aggressivity += attack;
    }
}

/** With chairs on all sides the teacher could never leave: the oldest pile gives way. */
function openWay(board: InterNetBarC) {
    const around = placesAround(board.currIdx);
    if (!around.every((place) => cardAt(board, place)?.id === cards.ObstaCle)) return;
    const oldest = board.limit.find(({ id, cell }) => id === cards.ObstaCle && isNear(cell, board.currIdx));
    if (!oldest) return;
    board.limit = board.limit.filter((timed) => timed !== oldest);
    put(board, oldest.cell, null);
}

function moveTeacher(board: InterNetBarC, cell: Cell) {
    put(board, board.currIdx, null);
    put(board, cell, board.teather);
    board.currIdx = [...cell];
    openWay(board);
}

/** The teacher has chosen one of the cards that were shown: the others lie face down again. */
function endInsight(board: InterNetBarC, chosen: Cell) {
    for (const cell of board.insight) if (!isSame(cell, chosen)) put(board, cell, null);
    board.insight = [];
}

export const canOpen = (board: InterNetBarC, cell: Cell) =>
    FREE_OPEN.includes(board.lastCard) || isNear(cell, board.currIdx);

function open(board: InterNetBarC, cell: Cell): number {
    if (!canOpen(board, cell)) return answers.FAR;
    const card = initCard(drawCard(board));
    put(board, cell, card);
    board.rounds++;
    board.lastCard = card.id;
    ageTimedCards(board);
    board.limit.push({ cell, left: card.rounds, id: card.id, attack: 0 });
    if (card.isBlockMove) openWay(board);
    else calculationBuff(board, card, cell);
    return answers.OPEN;
}

function walk(board: InterNetBarC, cell: Cell): number | undefined {
    const card = cardAt(board, cell);
    if (!card || card.isBlockMove) return undefined;
    if (board.insight.some((place) => isSame(place, cell))) {
        calculationBuff(board, card, cell);
        board.lastCard = card.id;
    }
    if (STUDENTS.includes(card.id)) {
        board.stuNum--;
        board.enemyNum = 0;
    }
    endInsight(board, cell);
    if (board.internetArg) {
        const { curr, moveNum, stuNum } = board.internetArg;
        Object.assign(board, { teather: curr, movenNum: moveNum, addStuNum: stuNum, internetArg: null });
    }
    if (board.lastCard !== cards.Flash) board.movenNum--;
    moveTeacher(board, cell);
    return answers.MOVE;
}

function attack(board: InterNetBarC, cell: Cell): number {
    const enemy = cardAt(board, cell);
    if (!enemy || !isNear(cell, board.currIdx)) return answers.FAR;
    endInsight(board, cell);
    board.lastCard = enemy.id;
    board.rounds++;
    InternetManage.attack(board.teather, enemy);
    if (enemy.blood > 0) return answers.FIGHT;
    enemy.blood = 0;
    board.enemyNum++;
    if (enemy.id === cards.Boss) {
        // Nobody keeps the students here any longer.
        board.addStuNum += board.stuNum;
        board.stuNum = 0;
    }
    moveTeacher(board, cell);
    return answers.FIGHT;
}

/** Shows what lies around the teacher, who then chooses. */
function reveal(board: InterNetBarC): number {
    const hidden = placesAround(board.currIdx).filter((place) => !cardAt(board, place));
    const ids = candidatesFor(board);
    board.insight = hidden.slice(0, ids.length);
    board.insight.forEach((place, i) => {
        put(board, place, initCard(getInternetCfg().get(asStudent(ids[i], board))));
    });
    return answers.INSIFHT;
}

/** By the number that a command bears. */
export const internetMoves = [open, walk, attack, reveal];
