import { splitDesTwo } from 'app_c/task/tool/task_tool';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { addMidEaxmStep, startDialog } from '../dialogues_sys/dialogues_util';

const MATH = 153000;
const MEANING = '评分[越好]代表老师水平越高，学生[平均成绩越好]！评分[越低]，则证明该[替换任课老师]了！';
const LEVELS = { s: '非常优秀', a: '优', b: '良好', c: '符合预期', d: '差' };

interface Props {
    content: string;
    contents: string[];
    levels: { level: string; desc: string }[];
}

export const scoreForelet = new Forelet();

/** Explains the grades of the exam report. */
export class Score extends Widget<Props> {
    private isOver = false;

    override create() {
        super.create();
        const levels = Object.entries(LEVELS).map(([level, desc]) => ({ level, desc }));
        this.props = { content: MEANING, contents: splitDesTwo(MEANING), levels };
    }

    clickHere() {
        if (this.isOver) return;
        this.isOver = true;
        this.ok?.();
        addMidEaxmStep();
        startDialog(MATH);
    }
}
