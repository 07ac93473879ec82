import { save_con } from 'app_a/cmd/data_con';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { RollingDisplay } from 'app_c/currency/client/rolling_display';
import { RollType } from 'app_c/ecs/system/school_rolling_sys';
import { Forelet } from 'zu_gui/widget/forelet';

const MAX_SHOWN = 99999;

export const diamondForelet = new Forelet();

/** Shows the number of diamonds from the props. The school itself stores none. */
export class Diamond extends RollingDisplay<{ diamond: number }, { currency: CurrencyStoreC }> {
    protected readonly rollType = RollType.Diamond;

    get text() {
        const { diamond = 0 } = this.props;
        return diamond > MAX_SHOWN ? `${MAX_SHOWN}+` : String(diamond);
    }

    override create() {
        super.create();
        this.state = { currency: save_con.world.single(CurrencyStoreC) };
    }
}
