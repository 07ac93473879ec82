import { Widget } from 'zu_gui/widget/widget';

/** A widget whose `setProps` keeps the current value of each prop that the caller leaves out. */
export class WidgetWithDefaults<Props = object, State = unknown> extends Widget<Props, State> {
    override setProps(props?: Partial<Props>) {
        this.props = { ...this.props, ...props };
    }
}
