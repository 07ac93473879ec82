import { save_con } from 'app_a/cmd/data_con';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { followRoll } from 'app_c/currency/client/follow_roll';
import { RollType } from 'app_c/ecs/system/school_rolling_sys';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const goldForelet = new Forelet();

/** The school's money. It counts up when it rises. */
export class GoldInfo extends Widget<{ data: number }, { currency: CurrencyStoreC }> {
    override create() {
        super.create();
        followRoll(this, RollType.Money, goldForelet);
        this.state = { currency: save_con.world.fetchData(CurrencyStoreC).data };
        this.props = { data: this.state.currency.hasCurrency() };
    }

    setGold() {
        this.rollPaint(this.state.currency.hasCurrency());
    }

    rollPaint(value: number) {
        const shown = Math.floor(value);
        if (shown === this.props.data) return;
        this.props.data = shown;
        this.paint();
    }
}
