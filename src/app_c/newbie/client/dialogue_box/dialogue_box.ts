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
    /** Text with highlighted words in brackets. */
    content: string;
    /** Whether the secretary is shown. */
    isModel?: boolean;
    layout?: Layout;
    contents: string[];
}

export const dialogueBoxForelet = new Forelet();

/** Shows the secretary and what she says. */
export class DialogueBox extends Widget<Props> {
    override setProps(props: Omit<Props, 'contents'>) {
        this.props = { ...props, contents: [] };
        this.initTextColor();
    }

    /**
     * The text without the brackets of highlighted words, in parts that are alternately plain and highlighted. Also
     * removes a bracket whose word isn't typed yet.
     */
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
