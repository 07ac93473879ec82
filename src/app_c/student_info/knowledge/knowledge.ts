import { save_con } from 'app_a/cmd/data_con';
import { floatOperation } from 'app_a/util/tool';
import { KnowledgeC } from 'app_b/ecs/component/school_store_c';
import { scaAnim } from 'app_c/widget/tool/anim';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/student_info/knowledge/knowledge': typeof import('app_c/student_info/knowledge/knowledge');
    }
}

export const knowledgeForelet = new Forelet();

const STEPS = 120;
const DURATION_MS = 2000;

/** Shows how much all students have learnt this term. */
export class Knowledge extends Widget<{ data: number }, KnowledgeC> {
    override create() {
        super.create();
        this.state = save_con.world.single(KnowledgeC);
        this.props = { data: this.state.total };
    }

    changeData() {
        this.rolling();
        this.rollPaint(this.state.total);
    }

    rolling() {
        scaAnim(this, 'icon', 1, 1.5, undefined, 800);
    }

    resetData() {
        this.rollPaint(0);
    }

    rollPaint(value: number) {
        this.props.data = Math.floor(value);
        this.paint();
    }
}

type Counter = Widget<{ data: number }>;

/** Plays the animation of the open counter's icon; for the browser's console. */
export const showroll = () =>
    knowledgeForelet.getWidget<Knowledge>('app_c-student_info-knowledge-knowledge')?.rolling();

/** Counts a number up in two seconds. */
export function rolling(start: number, difference: number, counter: Counter | undefined, target: number) {
    if (!counter) return;
    const step = floatOperation(difference, STEPS, 'div', 1);
    const show = (value: number) => {
        counter.props.data = value;
        counter.paint();
    };
    let passed = 0;
    show(start);
    const timer = setInterval(() => {
        const isOver = passed === STEPS - 1;
        show(isOver ? target : floatOperation(start, step * passed, 'add', 1));
        if (isOver) clearInterval(timer);
        passed++;
    }, DURATION_MS / STEPS);
    counter.atEnd(() => clearInterval(timer));
}
