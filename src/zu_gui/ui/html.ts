import type { GuiEvent } from 'zu_gui/engine/event_base';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

/** A piece of text with its style, or an image. */
export interface Run {
    dType: string;
    text?: string;
    src?: string;
    /** Method to call when the text is tapped, such as "choose('left')". */
    'on-tap'?: string;
    [style: string]: string | undefined;
}

export const textStyles = [
    ...['color', 'font-size', 'font-family', 'font-weight', 'line-height', 'text-indent', 'width', 'height'],
    ...['text-stroke', 'white-space', 'margin', 'margin-top', 'margin-right', 'margin-bottom', 'margin-left'],
    ...['border-color', 'border', 'border-width', 'border-radius'],
];
const styles = {
    textStyles,
    divStyles: ['height', 'background-color', 'opacity'],
    imgStyles: ['width', 'height'],
};

export const forelet = new Forelet();
forelet.paint(styles);

const write = (run: Run, names: string[]) =>
    names
        .filter((name) => run[name])
        .map((name) => `${name}:${run[name]};`)
        .join('');

/** Iterates over the widgets that contain this one, the innermost first. */
function* widgetsAround(widget: Widget) {
    for (let node = widget.parentNode; node; node = node.widget?.parentNode) if (node.widget) yield node.widget;
}

/** Shows texts and images side by side. */
export class GUIHtml extends Widget<{ innerhtml?: Run[] }, typeof styles> {
    private tapMap = new Map<number, string>();

    override setProps(props: { innerhtml?: Run[] }) {
        Array.from(props.innerhtml ?? []).forEach((run, i) => {
            const own = `onTap(${i},e)`;
            // If the same runs are passed again, their handlers are already replaced.
            if (!run['on-tap'] || run['on-tap'] === own) return;
            this.tapMap.set(i, run['on-tap']);
            run['on-tap'] = own;
        });
        super.setProps(props);
    }

    /** Returns the style of a text. White space and line breaks are kept, unless the run sets `white-space`. */
    textStyle(run: Run) {
        const { textStyles, divStyles } = this.state;
        return `white-space:pre-wrap;${write(run, [...textStyles, ...divStyles])}`;
    }

    imageStyle(run: Run) {
        return `background-image:${run.src};${write(run, this.state.imgStyles)}`;
    }

    /** Calls the run's `on-tap` method on the nearest surrounding widget that has it. */
    onTap(index: number, event: GuiEvent) {
        const [name, written = ''] = (this.tapMap.get(index) ?? '').replace(')', '').split('(');
        const method = name.trim();
        const argument = written
            .replace(/["']/, '')
            .replace(/["'](?=\s*$)/, '')
            .trim();
        for (const widget of method ? widgetsAround(this) : []) {
            if (!(method in widget)) continue;
            widget.notify(method, argument ? [argument, event] : [event]);
            return;
        }
    }
}
