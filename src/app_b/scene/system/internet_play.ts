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
import { candidatesFor, drawCard, FREE_OPEN } from './internet_draw';

// Moves of the game in the internet café. Each returns what the screen should show, or undefined.

const isSame = ([row, column]: Cell, [otherRow, otherColumn]: Cell) => row === otherRow && column === otherColumn;
const isNear = ([row, column]: Cell, [otherRow, otherColumn]: Cell) =>
    Math.abs(row - otherRow) + Math.abs(column - otherColumn) === 1;
const cardAt = ({ cardList }: InterNetBarC, [row, column]: Cell) => cardList[row][column];
const put = ({ cardList }: InterNetBarC, [row, column]: Cell, card: InternetCardInfo | null) => {
    cardList[row][column] = card;
};

const places: Cell[] = [0, 1, 2, 3].flatMap((row) => [0, 1, 2, 3].map((column): Cell => [row, column]));

/** Calculates the card's effect on the teacher who steps onto it. */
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

/** Removes expired obstacles, and gives the teacher back the strength that an expired weakness took. */
function ageTimedCards(board: InterNetBarC) {
    const over = board.limit.filter(({ left }) => left <= 0);
    board.limit = board.limit.filter(({ left }) => left > 0);
    for (const timed of board.limit) timed.left--;
    for (const { id, cell, attack } of over) {
        if (id === cards.ObstaCle) put(board, cell, null);
        else board.teather.aggressivity += attack;
    }
}

function moveTeacher(board: InterNetBarC, cell: Cell) {
    put(board, board.currIdx, null);
    put(board, cell, board.teather);
    board.currIdx = [...cell];
}

/** Turns the revealed cards face down again, except the one that the teacher has chosen. */
function endInsight(board: InterNetBarC, chosen: Cell) {
    for (const cell of board.insight) if (!isSame(cell, chosen)) put(board, cell, null);
    board.insight = [];
}

function open(board: InterNetBarC, cell: Cell): number {
    if (!isNear(cell, board.currIdx) && !FREE_OPEN.includes(board.lastCard)) return answers.FAR;
    const card = initCard(drawCard(board));
    put(board, cell, card);
    board.rounds++;
    board.lastCard = card.id;
    ageTimedCards(board);
    board.limit.push({ cell, left: card.rounds, id: card.id, attack: 0 });
    if (!card.isBlockMove) calculationBuff(board, card, cell);
    return answers.OPEN;
}

function walk(board: InterNetBarC, cell: Cell): number | undefined {
    const card = cardAt(board, cell);
    if (!card) return undefined;
    if (isNear(cell, board.currIdx)) endInsight(board, cell);
    if (card.isBlockMove) return undefined;
    if (board.lastCard === cards.Insight) {
        calculationBuff(board, card, cell);
        board.lastCard = card.id;
    }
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
    if (enemy.id === cards.Master && board.lastCard !== cards.Insight) board.cardRounds.Master.drawn--;
    board.lastCard = enemy.id;
    board.rounds++;
    InternetManage.attack(board.teather, enemy);
    if (enemy.blood > 0) return answers.FIGHT;
    enemy.blood = 0;
    board.enemyNum++;
    if (enemy.id === cards.Boss) board.stuNum = 0;
    moveTeacher(board, cell);
    return answers.FIGHT;
}

/** Reveals the cards around the teacher, who then chooses one. */
function reveal(board: InterNetBarC): number {
    const ids = candidatesFor(board);
    board.insight = places.filter((place) => isNear(place, board.currIdx) && !cardAt(board, place));
    board.insight.forEach((place, i) => {
        put(board, place, initCard(getInternetCfg().get(ids[i])));
    });
    return answers.INSIFHT;
}

/** Functions for the moves. The index is the `state` of `OpenInternetCardCmdC`. */
export const internetMoves = [open, walk, attack, reveal];
