import { save_con } from 'app_a/cmd/data_con';
import { floatOperation } from 'app_a/util/tool';
import { POINTS_PER_COIN } from 'app_b/constant/school_con';
import { GraduationCmdC } from 'app_b/ecs/component/school_cmd_c';
import { GraduationC } from 'app_b/ecs/component/school_store_c';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    ter: number;
    students: number;
    /** Sum of all scores. */
    knowledge: number;
    money: number;
    /** Average score of the graduates in Chinese. */
    chinese: number;
    /** Average score of the graduates in maths. */
    math: number;
}

export const newGraduationForelet = new Forelet();

/** Summary of a term whose students have graduated. */
export class NewGraduation extends Widget<Props> {
    private isTaken = false;

    override create() {
        super.create();
        const { ter, student: students, knowledge, chinese, math } = save_con.world.single(GraduationC);
        const average = (sum: number) => (students ? floatOperation(sum, students, 'div', 2) : 0);
        const money = Math.floor(knowledge / 2);
        this.props = { ter, students, knowledge, money, chinese: average(chinese), math: average(math) };
    }

    /** Pays the displayed money, converted to points for the command. */
    closePage() {
        if (this.isTaken) return;
        this.isTaken = true;
        save_con.world.single(GraduationCmdC).changeState(this.props.money * POINTS_PER_COIN);
        this.ok?.();
    }
}
