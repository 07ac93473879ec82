/*
 * Converts an entry's data to lines whenever properties are set or updated; `trigger` flips the
 * display flag and repaints.
 */
import { Widget } from 'zu_gui/widget/widget';
import type { EntryProps } from '../main';
import { linesOf, read } from './lines';

/** Base class of widgets that show an entry's data as lines. */
export class Display extends Widget<EntryProps> {
    displayFlag = true;
    textList: string[] = [];
    colorList: string[] = [];

    override setProps(props: EntryProps) {
        super.setProps(props);
        this.formatProps();
    }

    override updateProps(props?: Partial<EntryProps>) {
        super.updateProps(props);
        this.formatProps();
    }

    formatProps() {
        const lines = linesOf(read(this.props.data));
        // Both lists come from the same lines, so equal indexes belong together. Data changed in
        // place shows up after the next property update.
        this.textList = lines.map(({ text }) => text);
        this.colorList = lines.map(({ color }) => color);
    }

    trigger = () => {
        this.displayFlag = !this.displayFlag;
        this.paint();
    };
}
