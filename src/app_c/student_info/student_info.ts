import { save_con } from 'app_a/cmd/data_con';
import { CLASS_REGULAR } from 'app_b/constant/decoration_con';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { type Decoration, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { Entity, type Multi } from 'zu_utils/util/ecs';

export const studentInfoForelet = new Forelet();

const SEATS = 8;

/** Returns the number of places for students: eight for each built table that `CLASS_REGULAR` matches. */
export const getMaxNum = (decoration?: Decoration | null): number =>
    SEATS * (decoration?.unlockList.filter((uname) => CLASS_REGULAR.test(uname)).length ?? 0);

/** Returns the number of enrolled students. */
export function getStuNum(people: Multi<NpcFreeDataC>): number {
    let count = 0;
    for (const [, data] of people.iter()) if (data.getFreeData('enrolment') === '1') count++;
    return count;
}

interface State {
    decoration: Decoration;
    people: Multi<NpcFreeDataC>;
}

/** Shows the number of students, and the number of places for them. */
export class StudentInfo extends Widget<{ stu: number; max: number }, State> {
    override create() {
        super.create();
        followSchool(this, waitWidgetName.stu_info, studentInfoForelet);
        const { world } = save_con;
        this.state = {
            decoration: world.single(DecorationStoreC).info,
            people: world.fetchComponent(Entity, NpcFreeDataC) as Multi<NpcFreeDataC>,
        };
        this.props = this.count();
    }

    setStuNum() {
        const { stu, max } = this.props;
        this.props = this.count();
        if (stu !== this.props.stu || max !== this.props.max) this.paint();
    }

    private count = () => ({ stu: getStuNum(this.state.people), max: getMaxNum(this.state.decoration) });
}
