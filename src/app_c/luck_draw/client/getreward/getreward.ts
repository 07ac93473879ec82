import { openPageAnim, showCardAnim, showPropAnim } from 'app_a/util/animation';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { getCardCfg } from 'app_c/ecs/system/logic_util';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

const MONEY = 1;
const GEMS = 2;

/** Horizontal distance in layout units that a card flies, by the number of rows and the index of its row. */
const FLIGHTS: Record<number, number[]> = { 1: [486], 2: [710, 240], 3: [781, 462, 138] };

interface Props {
    aid: number;
    num: number;
}

const isCard = (aid: number) => aid >= 20000 && aid <= 30000;

export const getrewardForelet = new Forelet();

/** A row that shows one reward. */
export class Getreward extends Widget<Props> {
    override firstPaint() {
        super.firstPaint();
        GetrewardManage.list.push(this);
    }

    get reward() {
        const { aid } = this.props;
        if (aid === MONEY) return { name: '金钱', icon: 'tb_money' };
        const card = isCard(aid) && getCardCfg(aid + 1 - 10000);
        return card ? { name: `${card.name}碎片`, icon: card.photo } : { name: '钻石', icon: 'tb_dimand' };
    }
}

/** Animates all rows together when they appear and disappear. */
export const GetrewardManage = {
    list: [] as Getreward[],

    getrewardshowAni() {
        for (const row of GetrewardManage.list) openPageAnim(row);
    },

    getrewardAni() {
        const rows = GetrewardManage.list.splice(0);
        for (const [place, row] of [...rows.entries()].reverse()) {
            const { aid } = row.props;
            if (aid === MONEY) {
                EffectSceneModelManage.goldBlast();
                showPropAnim(row, 0, '0', 1);
            } else if (aid === GEMS) {
                showPropAnim(row, 1500);
            } else {
                showCardAnim(row, FLIGHTS[rows.length]?.[place] ?? 0);
            }
        }
    },
};
