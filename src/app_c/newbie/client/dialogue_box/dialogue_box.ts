import { splitDesTwo } from 'app_c/task/tool/task_tool';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

/**
 * "high" leaves the lower half of the screen free. "large" shows a secretary who covers much of the school. With "left"
 * she covers nothing at the right edge.
 */
export type Layout = 'high' | 'large' | 'left';

interface Props {
    mood: string;
    /** Highlighted words stand in brackets. */
    content: string;
    /** The secretary is seen. */
    isModel?: boolean;
    layout?: Layout;
    contents: string[];
}

export const dialogueBoxForelet = new Forelet();

/** The secretary and her words. */
export class DialogueBox extends Widget<Props> {
    override setProps(props: Omit<Props, 'contents'>) {
        this.props = { ...props, contents: [] };
        this.initTextColor();
    }

    /** In turn plain and highlighted. A bracket whose words are still to come isn't shown. */
    get runs() {
        const { contents, content } = this.props;
        return contents.length ? contents : [content.replace('[', '')];
    }

    get figure() {
        return `js_${this.props.mood}`;
    }

    initTextColor() {
        const { content = '' } = this.props;
        this.props.contents = content.includes('[') ? splitDesTwo(content) : [];
    }

    changeWord(text: string) {
        this.props.content = text;
        this.initTextColor();
        this.paint();
    }

    close() {
        this.ok?.();
    }
}
