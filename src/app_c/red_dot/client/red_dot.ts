import { Widget } from 'zu_gui/widget/widget';

/** Badge on a button: there is something to do, or with `task`, something is done. */
export class RedDot extends Widget<{ task?: boolean }> {
    override setProps(props: { task?: boolean }) {
        this.props = { ...this.props, ...props };
    }
}
