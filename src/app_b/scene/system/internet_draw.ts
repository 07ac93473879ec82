import type { InternetBarCfg } from 'app_b/cfg/internetBar/internet.struct';
import { INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import type { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { getInternetCardCfg, getInternetCfg } from 'app_b/ecs/utils/cfg_tool';
import { randomInt } from 'zu_utils/math/math';

// Draws the cards of the game in the internet café. The rules find cards by id, and some by their position in the
// table.

/** After one of these cards, the teacher may turn over any card, not only adjacent ones. */
export const FREE_OPEN: readonly number[] = [cards.Tunuel, cards.Trans];
/** After one of these cards, one obstacle is removed from the candidates. */
const OBSTACLE_FREE: readonly number[] = [cards.ObstaCle, cards.Tunuel, cards.Flash, cards.Trans];
const STUDENTS: readonly number[] = [cards.Student, cards.Student3];

const EARLY = 10;
const MIDDLE = 20;
/** Number of rounds after which the boss can be drawn. */
const LATE = 30;

const idsOf = (kind: number) => (getInternetCardCfg().get(kind) ?? []).map(({ id }) => id);
const kindOf = (id: number) => getInternetCfg().get(id)?.cType;
const pick = <T>(list: readonly T[]): T => list[randomInt(0, list.length - 1)];

/** Returns the ids without the first `id`. */
function removeOne(ids: number[], id: number) {
    const at = ids.indexOf(id);
    return ids.filter((_, i) => i !== at);
}

const EQUIP_PAUSE = 10;
const EQUIP_LIMIT = 2;
const VIRUS_PAUSE = 5;

/**
 * Returns the ids plus those of equipment, food and traps that may be drawn now. Updates the counters that delay
 * equipment and viruses.
 */
export function filterCard(ids: number[], board: InterNetBarC): number[] {
    const { rounds, lastCard, teather, cardRounds } = board;
    const { equip, Virus } = cardRounds;
    const filtered = [...ids];
    if (equip.pause >= EQUIP_PAUSE && equip.drawn < EQUIP_LIMIT) filtered.push(...idsOf(cards.equip));
    else equip.pause++;
    if (teather.blood < teather.totalBlood) filtered.push(...idsOf(cards.food));
    const isTrapTime = rounds > EARLY && rounds <= MIDDLE;
    if (isTrapTime || kindOf(lastCard) !== cards.debuff) filtered.push(...idsOf(cards.debuff));
    if (rounds > MIDDLE) Virus.pause++;
    return Virus.pause > VIRUS_PAUSE ? filtered : removeOne(filtered, cards.Virus);
}

const pickEnemy = (rounds: number) => (rounds < LATE ? cards.Master : pick(idsOf(cards.enemy).slice(0, 2)));

/**
 * Draws the card of a person. The table lists the two students last. Both need `enemies` fights won since the last
 * student was drawn. The second one can only be drawn if one student is left.
 */
function pickPerson({ enemyNum, stuNum }: InterNetBarC, enemies: number) {
    const count = enemyNum < enemies ? 3 : stuNum === 1 ? 5 : 4;
    return pick(idsOf(cards.npc).slice(0, count));
}

export function getCardIdsByMiddleRule(board: InterNetBarC): number[] {
    const specials = filterCard(idsOf(cards.special), board);
    return [pickEnemy(board.rounds), pickPerson(board, 2), pick(specials), pick(specials)];
}

export function getCardIdsByEdgeRule(board: InterNetBarC): number[] {
    const specials = filterCard(idsOf(cards.special), board);
    return [pickPerson(board, 4), pick(specials), pickEnemy(board.rounds)];
}

export function getCradIdsByCornerRule(board: InterNetBarC): number[] {
    const { teather, cardList } = board;
    const isHurt = teather.blood < teather.totalBlood;
    let pool = filterCard([...idsOf(cards.special), ...(isHurt ? idsOf(cards.food) : [])], board);
    if (cardList.flat().some((card) => card?.id === cards.ObstaCle)) pool = removeOne(pool, cards.ObstaCle);
    const first = pick(pool);
    return [first, pick(first === cards.ObstaCle ? removeOne(pool, first) : pool)];
}

const isOuter = (place: number) => place === 0 || place === 3;
const RULES = [getCardIdsByMiddleRule, getCardIdsByEdgeRule, getCradIdsByCornerRule];

/** Picks candidates for the next card. The rule depends on how many edges of the board are next to the teacher. */
export const candidatesFor = (board: InterNetBarC) => RULES[board.currIdx.filter(isOuter).length](board);

const MASTER_LIMIT = 2;
const hasManyMasters = ({ cardRounds }: InterNetBarC) => cardRounds.Master.drawn >= MASTER_LIMIT;

/**
 * Replaces the card by an enemy after several other cards, if an enemy is allowed. Enemies drawn by chance don't reset
 * that count.
 */
export function roundFiltering(id: number, board: InterNetBarC): number {
    const { rounds, noEnemy, cardRounds } = board;
    const maxWithoutEnemy = rounds <= EARLY ? 4 : rounds <= MIDDLE ? 3 : 5;
    let result = id;
    if (noEnemy >= maxWithoutEnemy) {
        if (hasManyMasters(board)) return rounds < LATE ? id : cards.Boss;
        board.noEnemy = 0;
        result = pickEnemy(rounds);
    }
    if (result === cards.Master) cardRounds.Master.drawn++;
    return result;
}

/**
 * Counts a drawn student as caught, and returns its card. The last one can be drawn again if `roundFiltering` replaces
 * it by an enemy.
 */
function countStudent(id: number, board: InterNetBarC): number {
    if (!STUDENTS.includes(id)) return id;
    const isLast = board.stuNum <= 1;
    Object.assign(board, { enemyNum: 0, stuNum: isLast ? 0 : board.stuNum - 1 });
    return isLast ? cards.Student3 : id;
}

const JIE_PAUSE = 10;
const WEI_LIMIT = 2;

/** Draws the card that the teacher turns over. */
export function drawCard(board: InterNetBarC): InternetBarCfg {
    const { lastCard, cardRounds } = board;
    const { equip, Wei, Jie } = cardRounds;
    const isFree = FREE_OPEN.includes(lastCard);
    let candidates = candidatesFor(board);
    const replace = (id: number) => {
        if (candidates.includes(id)) candidates = [...removeOne(candidates, id), cards.Parent];
    };
    if (Jie.pause < JIE_PAUSE) {
        Jie.pause++;
        replace(cards.Jie);
    }
    if (Wei.drawn >= WEI_LIMIT) replace(cards.Wei);
    const removeIf = (id: number, isRefused: boolean) => {
        if (isRefused) candidates = removeOne(candidates, id);
    };
    removeIf(cards.ObstaCle, OBSTACLE_FREE.includes(lastCard));
    removeIf(cards.Master, isFree || hasManyMasters(board));
    removeIf(cards.Boss, isFree);

    let id = countStudent(pick(candidates), board);
    if (!isFree) id = roundFiltering(id, board);

    const row = getInternetCfg().get(id)!;
    if (row.cType === cards.equip) Object.assign(equip, { drawn: equip.drawn + 1, pause: 0 });
    if (row.cType !== cards.enemy) board.noEnemy++;
    if (id === cards.Wei) Wei.drawn++;
    if (id === cards.Jie) Jie.pause = 0;
    return row;
}
