import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { NpcType } from 'app_b/constant/npc_con';
import { type Staff, staffOfType } from 'app_c/recruit/staff';

interface Props {
    /** The teacher on display. If unset, the page opens with the school's first teacher. */
    currNpc?: Staff;
}

/** Shows the abilities of a teacher, now and on the next level. */
export class TeacherDetails extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        this.props.currNpc ??= this.teachers[0];
    }

    grown(value: number, more: number) {
        return (value + more).toFixed(1);
    }

    /** Shows the next teacher (`step` 1) or the previous one (-1). */
    turn(step: number) {
        const { teachers } = this;
        const place = teachers.findIndex(({ id }) => id === this.props.currNpc?.id);
        this.props.currNpc = teachers[(place + step + teachers.length) % teachers.length];
        this.paint();
    }

    promoteStar() {
        popNew('app_c-contest-client-tea_levelup-tea_levelup');
    }

    dismiss() {
        popNew('app_c-recruit-client-npc_details-npc_details', { currNpc: this.props.currNpc });
        this.closePage();
    }

    recruit() {
        popNew('app_c-talent_market-client-market_list-market_list', { npcType: NpcType.tea });
        this.closePage();
    }

    closePage() {
        this.ok?.();
    }

    private get teachers() {
        return staffOfType(save_con.world, NpcType.tea);
    }
}
