import { Widget } from 'zu_gui/widget/widget';

/** Marks a button: something to do there, or with `task` something done. */
export class RedDot extends Widget<{ task?: boolean }> {
    override setProps(props: { task?: boolean }) {
        this.props = { ...this.props, ...props };
    }
}
