import { save_con } from 'app_a/cmd/data_con';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { RollingDisplay } from 'app_c/currency/client/rolling_display';
import { RollType } from 'app_c/ecs/system/school_rolling_sys';
import { Forelet } from 'zu_gui/widget/forelet';

export const goldForelet = new Forelet();

/** Shows the school's money, and counts up when it rises. */
export class GoldInfo extends RollingDisplay<{ data: number }, { currency: CurrencyStoreC }> {
    protected readonly rollType = RollType.Money;

    override create() {
        super.create();
        this.state = { currency: save_con.world.single(CurrencyStoreC) };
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
