import type { ClassReport } from 'app_b/utils/exam_report';
import { Widget } from 'zu_gui/widget/widget';

/** Row of the exam report: the results of one class. */
export class Item extends Widget<{ value: ClassReport }> {
    override setProps(props: Partial<{ value: ClassReport }>) {
        this.props = { ...this.props, ...props };
    }
}
