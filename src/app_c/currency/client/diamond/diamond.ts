import { save_con } from 'app_a/cmd/data_con';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { followRoll } from 'app_c/currency/client/follow_roll';
import { RollType } from 'app_c/ecs/system/school_rolling_sys';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

const MOST_SHOWN = 99999;

export const diamondForelet = new Forelet();

/** Diamonds as the screen around it counts them: the school keeps none. */
export class Diamond extends Widget<{ diamond: number }, { currency: CurrencyStoreC }> {
    get text() {
        const { diamond = 0 } = this.props;
        return diamond > MOST_SHOWN ? `${MOST_SHOWN}+` : String(diamond);
    }

    override create() {
        super.create();
        followRoll(this, RollType.Diamond, diamondForelet);
        this.state = { currency: save_con.world.fetchData(CurrencyStoreC).data };
    }

    override setProps(props: Partial<{ diamond: number }>) {
        this.props = { ...this.props, ...props };
    }
}
