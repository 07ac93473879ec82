import type { ClassReport } from 'app_b/utils/exam_report';
import { Widget } from 'zu_gui/widget/widget';

/** How a class did: a row of the exam report. */
export class Item extends Widget<{ value: ClassReport }> {
    override setProps(props: Partial<{ value: ClassReport }>) {
        this.props = { ...this.props, ...props };
    }
}
