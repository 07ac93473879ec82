import { save_con } from 'app_a/cmd/data_con';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { moveToNpcById } from 'app_b/utils/school_scene_show_tool';
import { splitDesTwo } from 'app_c/task/tool/task_tool';
import { Forelet } from 'zu_gui/widget/forelet';

const TAP_PAUSE_MS = 200;
const SLEEPER = ['校长先生,我的同学', '睡觉', '打呼噜吵醒我了!帮我叫醒他!'];

interface Props {
    /** Text with highlighted words in brackets. By default, a student complains about a sleeping classmate. */
    desc?: string;
    descList?: string[];
    /** Number of the student's portrait, in two digits. */
    imgIndex?: string;
    /** Entity of the sleeping student. */
    targetId?: number;
    fingerTip: boolean;
}

export const conversationForelet = new Forelet();

/** Shows what a student tells the principal. */
export class Result extends WidgetWithDefaults<Props> {
    private isResting = false;

    override setProps(props: Partial<Props>) {
        super.setProps(props);
        const { desc } = this.props;
        this.props.descList = desc?.includes('[') ? splitDesTwo(desc) : undefined;
        this.props.fingerTip = save_con.world.single(NewBieStepStorC).isNewbie;
    }

    get runs() {
        const { desc, descList } = this.props;
        return descList ?? (desc ? [desc] : SLEEPER);
    }

    get portrait() {
        return `mod_student${this.props.imgIndex || '01'}_head`;
    }

    closePage() {
        if (this.isResting) return;
        this.isResting = true;
        const rest = setTimeout(() => {
            this.isResting = false;
        }, TAP_PAUSE_MS);
        this.atEnd(() => clearTimeout(rest));
        if (this.props.targetId) moveToNpcById(this.props.targetId);
        this.ok?.();
    }
}
