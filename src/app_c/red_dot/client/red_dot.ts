import { Widget } from 'zu_gui/widget/widget';

/** Badge which shows that there is something to do, or with `task`, that a task is completed. */
export class RedDot extends Widget<{ task?: boolean }> {
    override setProps(props: { task?: boolean }) {
        this.props = { ...this.props, ...props };
    }
}
