import { EFFECT_SCENE_MODELTYPE } from 'app_b/constant/scene_data_con';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { getCardCfg } from 'app_c/ecs/system/logic_util';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { Forelet } from 'zu_gui/widget/forelet';

const MONEY = 1;
const RARE = 3;
const WIDTH = 300;
const CARDS_AT = 700;
const ALBUM = { x: 1000, y: 250 };

const RARE_CARD_MS = 600;
/** The reveal continues without a card that takes longer to load and to fly to its place. */
const CARD_TIMEOUT_MS = 2500;
const COLLECT_DELAY_MS = 500;
const CLOSE_DELAY_MS = 1100;

interface Prize {
    aid: number;
    num: number;
}

interface Props {
    info: Prize[];
    /** Number of prizes still in the chest. */
    num: number;
    idx: number;
    /** The gap between cards. */
    wid: number;
    leftList: number[];
}

const isCard = ({ aid }: Prize) => aid > 20000 && aid < 30000;
const cardOf = ({ aid }: Prize) => getCardCfg(aid + 1 - 10000);

export const showPrizeForelet = new Forelet();

/** Shows what the wishing pool has given: a tap takes the next card out of the chest. */
export class ShowPrize extends PopUp<Props> {
    private isPlaying = false;

    override create() {
        super.create();
        const count = this.props.info.length;
        const wid = (this.vdocument.width - WIDTH * count) / (count + 1);
        Object.assign(this.props, { num: count, idx: 0, wid, leftList: [] });
        EffectSceneModelManage.createTreasure();
        // Removes the models however the page is closed, so that they don't cover other screens.
        this.atEnd(() => {
            EffectSceneModelManage.removeModel(EFFECT_SCENE_MODELTYPE.TREASURE);
            EffectSceneModelManage.destoryCardEff();
        });
    }

    /** Names and amounts above the open cards. */
    get labels() {
        const { info, leftList, idx } = this.props;
        return leftList.slice(0, idx).map((left, i) => {
            const prize = info[i];
            const card = isCard(prize) && cardOf(prize);
            return { left, name: card ? card.name : '金币', num: prize.num };
        });
    }

    luckDrawAnime() {
        if (this.isPlaying || this.isClosing) return;
        const { info, num, idx, wid, leftList } = this.props;
        if (num === 0) {
            this.closePage();
            return;
        }
        this.isPlaying = true;
        const left = WIDTH * idx + (idx + 1) * wid;
        leftList.push(left);
        const card = isCard(info[idx]) ? cardOf(info[idx]) : undefined;
        const wait = setTimeout(() => this.endAnim(), CARD_TIMEOUT_MS);
        const landed = () => {
            clearTimeout(wait);
            const isRare = !!card && card.quality >= RARE;
            EffectSceneModelManage.showCardAnim(`CardModel${idx}`, isRare);
            // The card came too late, and the reveal has continued without it.
            if (this.props.idx !== idx) return;
            if (isRare) setTimeout(() => this.endAnim(), RARE_CARD_MS);
            else this.endAnim();
        };
        EffectSceneModelManage.clickTreasure();
        const picture = card?.photo ?? 'money';
        const { FLOP } = EFFECT_SCENE_MODELTYPE;
        EffectSceneModelManage.createCardAnim(left + WIDTH / 2, CARDS_AT, FLOP, idx, picture, landed);
    }

    endAnim() {
        this.isPlaying = false;
        this.props.num--;
        this.props.idx++;
        this.paint();
    }

    /** Starts the animations that collect the prizes, then closes the page. */
    closePage() {
        if (!this.startClosing()) return;
        const { info } = this.props;
        setTimeout(() => {
            EffectSceneModelManage.removeModel(EFFECT_SCENE_MODELTYPE.TREASURE);
            info.forEach((prize, i) => {
                const key = `CardModel${i}`;
                const remove = () => EffectSceneModelManage.destoryCardEff(key);
                if (isCard(prize)) EffectSceneModelManage.closeCardAnim(ALBUM.x, ALBUM.y, key, remove);
                else remove();
            });
            if (info.some(({ aid }) => aid === MONEY)) EffectSceneModelManage.goldBlast();
        }, COLLECT_DELAY_MS);
        setTimeout(() => this.ok?.(), CLOSE_DELAY_MS);
    }
}
