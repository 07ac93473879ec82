import { save_con } from 'app_a/cmd/data_con';
import { floatOperation } from 'app_a/util/tool';
import { DoubleProfitBuffC } from 'app_b/ecs/component/school_store_c';
import { BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { getAllHourlyIncome, getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { RollingDisplay } from 'app_c/currency/client/rolling_display';
import { RollType } from 'app_c/ecs/system/school_rolling_sys';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** Hourly income after wages. Its sign decides the colour. */
    keep: number;
    data: string;
}

export const incomeForelet = new Forelet();

const signed = (value: number, text = String(value)) => (value >= 0 ? `+${text}` : text);

/** Shows the school's hourly income after wages. */
export class Income extends RollingDisplay<Props> {
    protected readonly rollType = RollType.Income;

    override create() {
        super.create();
        this.setIncome();
    }

    setIncome() {
        const { world } = save_con;
        const economy = world.single(EconomyC);
        const income = getAllHourlyIncome(economy, world.single(BuffC));
        const net = floatOperation(income, getHourlySpend(economy), 'sub');
        const keep = world.single(DoubleProfitBuffC).state ? floatOperation(net, income, 'add') : net;
        this.setProps({ keep, data: signed(keep) });
    }

    incomeUpdata() {
        this.setIncome();
        this.paint();
    }

    rollPaint(value: number) {
        this.setProps({ keep: value, data: signed(value, value.toFixed(1)) });
        this.paint();
    }
}
