import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { AdType } from 'app_a/util/constant';
import { popNew, popTip } from 'app_a/util/open';
import { INTERNET_PLAYTYPE as answers, INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { InterNetBarStateC, OpenInternetCardCmdC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import type { Cell, InternetCardInfo } from 'app_b/scene/manage/internet_manage';
import { getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { flipInternetCard, moveInternetCard } from 'app_c/widget/tool/anim';
import { Forelet } from 'zu_gui/widget/forelet';
import { getRealNode } from 'zu_gui/widget/painter';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';
import { randomInt } from 'zu_utils/math/math';
import { Entity } from 'zu_utils/util/ecs';

const NAME = 'app_c-internet_bar-client-internet_bar';
const OVER = 'app_c-internet_bar-client-internet_over-internet_over';
const OFFER = 'app_c-internet_bar-client-internet_ad-internet_ad';
const KIND = 'reward';

const FACE_TURN_MS = 600;
const BACK_TURN_MS = 300;
const SLIDE_MS = 400;
const READING_MS = 1500;
const REVIVED_MOVES = 10;

/** Values of `state` in `OpenInternetCardCmdC`. */
const [OPEN, WALK, FIGHT, REVEAL] = [0, 1, 2, 3];
const NOWHERE: Cell = [-1, -1];
const CALL = '抓学生';

interface Props {
    /** Rows of cards; null for one that lies face down. */
    cardList: (InternetCardInfo | null)[][];
    currIdx: Cell;
    /** Cell in which the back of an opened card is still visible; `NOWHERE` if there is none. */
    openIdx: Cell;
    des: string;
    stuNum: number;
    rounds: number;
    movenNum: number;
    /** Whether the video that was requested last has been loaded. */
    adLoadOK: boolean;
}

/** Whether the teacher has found the boss or the last student, and has health left. */
const isWon = ({ lastCard, teather }: InterNetBarC) =>
    teather.blood > 0 && (lastCard === cards.Boss || lastCard === cards.Student3);

const showTip = (text: string) => popTip('app_a-widget-tips-tips', { text });
const idOf = ([row, column]: Cell, kind = 'card') => `${kind}_${row}_${column}`;

export const internetForelet = new Forelet();

/** The table of the internet café's game: a teacher looks for students under its cards. */
export class InternetBarPage extends Widget<Props> {
    /** Whether the next tap is accepted. */
    dirty = true;
    time?: ReturnType<typeof setTimeout>;
    private teacher?: number;
    private offer?: Widget;

    override create() {
        super.create();
        PageManage.addPage(NAME, internetForelet, this);
        PageManage.setBlockPage(NAME);
        this.atEnd(() => clearTimeout(this.time));
        this.teacher = getAllNpcEntityId(NpcType.tea, save_con.world.fetchData(Entity, NpcTypeC)).at(-1);
        if (this.teacher) {
            const game = save_con.world.single(InterNetBarStateC);
            game.teaId = this.teacher;
            game.game_state = 'start';
        }
        this.initCardData(save_con.world.single(InterNetBarC));
    }

    override firstPaint() {
        super.firstPaint();
        if (this.teacher) this.loadVideo();
    }

    /** Closes the page if there is no teacher. Pages can't be closed any earlier. */
    override attach() {
        if (!this.teacher) this.closePage();
    }

    /** Sets the props from the state of the game. */
    initCardData({ cardList, currIdx, stuNum, rounds, movenNum }: InterNetBarC) {
        const adLoadOK = !!this.props?.adLoadOK;
        this.props = { cardList, currIdx, stuNum, rounds, movenNum, adLoadOK, des: CALL, openIdx: NOWHERE };
    }

    // ---- what the player does

    openCard([row, column]: Cell) {
        if (!this.dirty) return showTip('你点的太快了');
        const card = this.props.cardList[row][column];
        const isEnemy = card?.cType === cards.enemy;
        if (card?.isBlockMove && !isEnemy) return;
        this.dirty = false;
        this.command([row, column], !card ? OPEN : isEnemy ? FIGHT : WALK);
    }

    close() {
        this.closePage();
    }

    closePage() {
        this.ok?.();
    }

    // ---- responses of the simulation, called before `command()` returns

    changeCard() {
        const board = save_con.world.single(InterNetBarC);
        const idx = save_con.world.single(OpenInternetCardCmdC).info!.idx;
        const card = board.cardList[idx[0]][idx[1]]!;
        this.initCardData(board);
        const [, amount] = board.internetArg?.buffValue ?? [];
        this.props.des = amount === undefined ? card.des : card.des.replace('X', String(amount));
        this.props.openIdx = idx;
        this.paint();
        flipInternetCard(this, idOf(idx), () => this.read(card, idx), FACE_TURN_MS, -1, 1);
        const removeBack = () => {
            this.props.openIdx = NOWHERE;
            this.paint();
        };
        flipInternetCard(this, idOf(idx, 'mesh'), removeBack, BACK_TURN_MS, 1, 0);
    }

    /** Slides the teacher's card to the target card. In a fight, it first moves away from the target. */
    moveTeaCard(middle: number, kind: number) {
        const idx = save_con.world.single(OpenInternetCardCmdC).info!.idx;
        const id = idOf(this.props.currIdx);
        const [teacher, target] = [this.element(id), this.element(idOf(idx))];
        const [from, to] = [teacher.getBoundingClientRect(), target.getBoundingClientRect()];
        const land = () => {
            teacher.style.removeAnimation('moveAnim');
            teacher.style.transform = [];
            this.arrive(idx, kind);
        };
        moveInternetCard(this, id, land, SLIDE_MS, to.x - from.x, to.y - from.y, middle);
    }

    clickFarCard() {
        this.dirty = true;
        showTip('请点击相邻的卡牌');
    }

    insight() {
        const board = save_con.world.single(InterNetBarC);
        this.initCardData(board);
        this.paint();
        for (const cell of board.insight) flipInternetCard(this, idOf(cell), undefined, FACE_TURN_MS, -1, 1);
    }

    // ---- a video lets the teacher go on

    changeBtn(isLoaded: boolean) {
        this.props.adLoadOK = isLoaded;
        this.paint();
        this.offer?.paint();
    }

    adShowEnd(isWatched: boolean, toast?: () => void) {
        toast?.();
        reportAd(AdType.INTERBAR_REVIVE, isWatched);
        if (!isWatched) return this.loadVideo();
        const wasWon = isWon(save_con.world.single(InterNetBarC));
        this.addBlood();
        this.offer?.ok?.();
        if (wasWon) popNew(OVER);
    }

    addBlood() {
        const board = save_con.world.single(InterNetBarC);
        if (board.movenNum <= 0) board.movenNum = REVIVED_MOVES;
        if (board.teather.blood <= 0) board.teather.blood = board.teather.totalBlood;
        this.initCardData(board);
        this.paint();
    }

    private loadVideo() {
        this.props.adLoadOK = false;
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.adShowEnd(isWatched, toast),
        );
    }

    // ---- private helpers

    private element = (id: string) => getRealNode(findNodeByAttr(this.tree!, 'id', id))!;

    private command(idx: Cell, state: number) {
        save_con.world.single(OpenInternetCardCmdC).info = { idx, state };
    }

    /**
     * Moves the teacher onto the card when the player has had time to read it. If the card blocks the way, the teacher
     * stays and the next tap is accepted.
     */
    private read(card: InternetCardInfo, idx: Cell) {
        this.time = setTimeout(() => {
            if (card.isBlockMove) this.dirty = true;
            this.command(idx, WALK);
        }, READING_MS);
    }

    private arrive(idx: Cell, kind: number) {
        const board = save_con.world.single(InterNetBarC);
        const { lastCard, teather, movenNum } = board;
        this.initCardData(board);
        this.paint();
        this.dirty = true;
        if (lastCard === cards.Trans && kind === answers.MOVE) this.transfer();
        else if (movenNum <= 0 || teather.blood <= 0) this.offerVideo();
        else if (lastCard === cards.Insight) this.command(idx, REVEAL);
        else if (isWon(board)) popNew(OVER);
    }

    /** Turns over a random card that lies face down. The teacher moves onto it unless it blocks the way. */
    private transfer() {
        const hidden = this.props.cardList.flatMap((row, r) =>
            row.flatMap((card, c): Cell[] => (card ? [] : [[r, c]])),
        );
        if (hidden.length === 0) return;
        this.dirty = false;
        this.command(hidden[randomInt(0, hidden.length - 1)], OPEN);
    }

    private offerVideo() {
        this.loadVideo();
        this.offer = popNew(OFFER)?.widget;
    }
}
