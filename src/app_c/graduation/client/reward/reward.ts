import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { POINTS_PER_COIN } from 'app_b/constant/school_con';
import { GraduationCmdC } from 'app_b/ecs/component/school_cmd_c';
import { Widget } from 'zu_gui/widget/widget';

/** The prize for an exam. */
export class RewardMoneyPage extends Widget<{ money: number }> {
    private isTaken = false;

    override create() {
        super.create();
        register('takeExamPrize', () => this.click(), this);
        // Pays the prize even if the page is closed without a tap on its button.
        this.atEnd(() => this.click());
    }

    get paid() {
        return Math.floor(this.props.money / POINTS_PER_COIN);
    }

    click() {
        if (this.isTaken) return;
        this.isTaken = true;
        save_con.world.single(GraduationCmdC).changeState(this.props.money);
        this.ok?.();
    }
}
