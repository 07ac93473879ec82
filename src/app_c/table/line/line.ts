import { Widget } from 'zu_gui/widget/widget';

interface Props {
    width?: number;
    height?: number;
    top?: number;
    left?: number;
    color?: string;
}

/** A line of a table. Sizes and positions that are missing or 0 become 1px. */
export class Line extends Widget<Props> {
    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }
}
