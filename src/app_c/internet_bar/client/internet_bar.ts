import { save_con } from 'app_a/cmd/data_con';
import { popNew, popTip } from 'app_a/util/open';
import { INTERNET_PLAYTYPE as answers, INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import { NpcType } from 'app_b/constant/npc_con';
import { InterNetBarStateC, OpenInternetCardCmdC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { InternetShowCmdC } from 'app_b/ecs/component/school_show_c';
import { getInternetCfg } from 'app_b/ecs/utils/cfg_tool';
import type { Cell, InternetCardInfo } from 'app_b/scene/manage/internet_manage';
import { MUSICPATH, playSound } from 'app_b/scene/manage/music_manage';
import { canOpen } from 'app_b/scene/system/internet_play';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { type Staff, staffOfType } from 'app_c/recruit/staff';
import { flipInternetCard, moveInternetCard } from 'app_c/widget/tool/anim';
import { Forelet } from 'zu_gui/widget/forelet';
import { getRealNode } from 'zu_gui/widget/painter';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';
import { randomInt } from 'zu_utils/math/math';

const NAME = 'app_c-internet_bar-client-internet_bar';
const OVER = 'app_c-internet_bar-client-internet_over-internet_over';
const OFFER = 'app_c-internet_bar-client-internet_ad-internet_ad';
const RULES = 'app_c-internet_bar-client-rule-rule';

const FACE_TURNS = 600;
const BACK_TURNS = 300;
const SLIDE = 400;
const READING = 1500;
const STUDENTS = 3;
const STUDENT_CARDS: number[] = [cards.Student, cards.Student3];
const REVIVED_MOVES = 10;

/** What a command asks for. */
const [OPEN, WALK, FIGHT, REVEAL] = [0, 1, 2, 3];
const NOWHERE: Cell = [-1, -1];
const CALL = '抓学生';

/** What has become of the teacher. */
interface Change {
    icon: string;
    amount: number;
}

interface Props {
    /** The cards as they lie in the world. */
    cardList: (InternetCardInfo | null)[][];
    currIdx: Cell;
    /** The card that is being turned over. */
    openIdx: Cell;
    des: string;
    stuNum: number;
    rounds: number;
    movenNum: number;
    changes: Change[];
}

const tell = (text: string) => popTip('app_a-widget-tips-tips', { text });
const data = <T extends object>(Single: new () => T): T => save_con.world.fetchData(Single).data as T;
const textOf = (id: number) => getInternetCfg().get(id)?.des ?? CALL;
const idOf = ([row, column]: Cell, kind = 'card') => `${kind}_${row}_${column}`;

export const internetForelet = new Forelet();

/** The table of the internet café's game: a teacher looks for students under its cards. */
export class InternetBarPage extends Widget<Props> {
    /** Takes the next tap. */
    dirty = true;
    time?: ReturnType<typeof setTimeout>;
    /** Steps onto the card that has been read. */
    private stepOn?: () => void;
    private teacher?: Staff;
    private before = { aggressivity: 0, blood: 0 };

    override create() {
        super.create();
        PageManage.addPage(NAME, internetForelet, this);
        PageManage.setBlockPage(NAME);
        this.atEnd(() => {
            PageManage.clear(NAME);
            clearTimeout(this.time);
        });
        this.teacher = staffOfType(save_con.world, NpcType.tea).at(-1);
        if (this.teacher) {
            const game = data(InterNetBarStateC);
            game.teaId = this.teacher.id;
            game.game_state = 'start';
        }
        this.initCardData(data(InterNetBarC));
    }

    override firstPaint() {
        super.firstPaint();
        if (this.teacher) return;
        tell('还没有老师，谁去网吧找学生呢？');
        this.closePage();
    }

    /** Shows the table as it lies in the world. */
    initCardData({ cardList, currIdx, stuNum, rounds, movenNum, teather }: InterNetBarC) {
        const { aggressivity, blood } = this.before;
        const changes = [
            { icon: 'wangbayouxi_icon_taoxin', amount: teather.blood - blood },
            { icon: teather.equip, amount: teather.aggressivity - aggressivity },
        ].filter(({ amount }) => amount !== 0 && aggressivity > 0);
        this.before = { ...teather };
        this.props = { cardList, currIdx, stuNum, rounds, movenNum, changes, des: CALL, openIdx: NOWHERE };
    }

    /** The teacher who plays, with the health and strength of the game. */
    get teacherCard() {
        const { name, image } = this.teacher ?? {};
        return { ...data(InterNetBarC).teather, name, image };
    }

    /** Which cards the next tap can turn over. */
    reaches = (cell: Cell) => canOpen(data(InterNetBarC), cell);

    // ---- what the player does

    openCard([row, column]: Cell) {
        // Whoever has read the card needn't wait.
        if (this.stepOn) return this.stepOn();
        if (!this.dirty) return tell('你点的太快了');
        const card = this.props.cardList[row][column];
        if (card?.id === cards.ObstaCle) return;
        this.dirty = false;
        const isAnswered = this.command([row, column], !card ? OPEN : card.cType === cards.enemy ? FIGHT : WALK);
        if (!isAnswered) this.dirty = true;
    }

    openRule() {
        popNew(RULES);
    }

    /** Whoever has been found comes along. */
    close() {
        if (data(InterNetBarC).stuNum < STUDENTS) popNew(OVER);
        else this.closePage();
    }

    closePage() {
        this.ok?.();
    }

    // ---- what the world answers, before the command returns

    changeCard() {
        const board = data(InterNetBarC);
        const idx = data(OpenInternetCardCmdC).info!.idx;
        const card = board.cardList[idx[0]][idx[1]]!;
        this.initCardData(board);
        const [, amount] = board.internetArg?.buffValue ?? [];
        this.props.des = amount === undefined ? card.des : card.des.replace('X', String(amount));
        this.props.openIdx = idx;
        playSound(STUDENT_CARDS.includes(card.id) ? MUSICPATH.WHISTLE : MUSICPATH.BUBBLE);
        this.paint();
        flipInternetCard(this, idOf(idx), () => this.read(card, idx), FACE_TURNS, -1, 1);
        const removeBack = () => {
            this.props.openIdx = NOWHERE;
            this.paint();
        };
        flipInternetCard(this, idOf(idx, 'mesh'), removeBack, BACK_TURNS, 1, 0);
    }

    /** The teacher's card slides over, or draws back first to strike. */
    moveTeaCard(middle: number, kind: number) {
        const idx = data(OpenInternetCardCmdC).info!.idx;
        const id = idOf(this.props.currIdx);
        const [teacher, target] = [this.element(id), this.element(idOf(idx))];
        if (!teacher || !target) return this.arrive(idx, kind);
        if (kind === answers.FIGHT) playSound(MUSICPATH.FIGHTING);
        const [from, to] = [teacher.getBoundingClientRect(), target.getBoundingClientRect()];
        const land = () => {
            teacher.style.removeAnimation('moveAnim');
            teacher.style.transform = [];
            this.arrive(idx, kind);
        };
        moveInternetCard(this, id, land, SLIDE, to.x - from.x, to.y - from.y, middle);
    }

    clickFarCard() {
        this.dirty = true;
        tell('请点击相邻的卡牌');
    }

    insight() {
        const board = data(InterNetBarC);
        this.initCardData(board);
        this.props.des = textOf(cards.Insight);
        this.paint();
        for (const cell of board.insight) flipInternetCard(this, idOf(cell), undefined, FACE_TURNS, -1, 1);
    }

    /** After a video. */
    addBlood() {
        const board = data(InterNetBarC);
        if (board.movenNum <= 0) board.movenNum = REVIVED_MOVES;
        if (board.teather.blood <= 0) board.teather.blood = board.teather.totalBlood;
        this.initCardData(board);
        this.paint();
    }

    // ---- what follows by itself

    /** The result is being shown already. */
    private get isOver() {
        return !data(InterNetBarStateC).teaId;
    }

    private element = (id: string) => getRealNode(findNodeByAttr(this.tree!, 'id', id));

    /** Whether the world had an answer. */
    private command(idx: Cell, state: number): boolean {
        if (this.isOver) return false;
        const show = data(InternetShowCmdC);
        const before = show.state;
        data(OpenInternetCardCmdC).info = { idx, state };
        return show.state !== before;
    }

    private read(card: InternetCardInfo, idx: Cell) {
        if (card.isBlockMove) {
            this.dirty = true;
            return;
        }
        this.stepOn = () => {
            clearTimeout(this.time);
            this.stepOn = undefined;
            this.command(idx, WALK);
        };
        this.time = setTimeout(this.stepOn, READING);
    }

    private arrive(idx: Cell, kind: number) {
        const board = data(InterNetBarC);
        const { lastCard, teather, movenNum } = board;
        this.initCardData(board);
        if (lastCard === cards.Tunuel) this.props.des = textOf(lastCard);
        this.paint();
        this.dirty = true;
        if (this.isOver) return;
        if (lastCard === cards.Trans && kind === answers.MOVE) return this.transfer();
        const hasWon = lastCard === cards.Student3 || (lastCard === cards.Boss && teather.blood > 0);
        if (hasWon) popNew(OVER);
        else if (teather.blood <= 0 || movenNum <= 0) popNew(OFFER, { isBeaten: teather.blood <= 0 });
        else if (lastCard === cards.Insight) this.command(idx, REVEAL);
    }

    /** The teacher comes out under any card that lies face down. */
    private transfer() {
        const hidden = this.props.cardList.flatMap((row, r) =>
            row.flatMap((card, c): Cell[] => (card ? [] : [[r, c]])),
        );
        if (hidden.length === 0) return;
        this.dirty = false;
        this.command(hidden[randomInt(0, hidden.length - 1)], OPEN);
    }
}
