import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { popNew, popTip } from 'app_a/util/open';
import { BuffCfg, CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { CardInfoSingle } from 'app_b/scene/component/school_c';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { keepInSafeArea } from 'app_c/widget/tool/safe_area';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { type AlbumCard, albumOf } from '../album';

const NAME = 'app_c-card-client-card-card';
const GARDEN = 'school01$par01';

export const cardForelet = new Forelet();

/** Shows all cards that the wishing pool can give. */
export class Card extends Widget<{ cards: AlbumCard[] }> {
    override create() {
        super.create();
        PageManage.addPage(NAME, cardForelet, this);
        PageManage.setBlockPage(NAME);
        const owned = save_con.world.single(CardInfoSingle).getCardInfo();
        const [cards, levels, buffs] = [getMap(CardCfg), getMap(CardLevelCfg), getMap(BuffCfg)];
        this.props = { cards: cards && levels && buffs ? albumOf(cards, levels, buffs, owned) : [] };
        keepInSafeArea(this);
    }

    close() {
        this.ok?.();
        return true;
    }

    /** Called by `PageManage` when it closes the pages that block taps on the school. */
    closePage() {
        this.close();
    }

    luckDraw() {
        if (!save_con.world.single(DecorationStoreC).getUnlockList().includes(GARDEN)) {
            popTip('app_a-widget-tips-tips', { text: '当前没有解锁花园' });
            return;
        }
        popNew('app_c-luck_draw-client-luck_draw');
        this.close();
    }
}
