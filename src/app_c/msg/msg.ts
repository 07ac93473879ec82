import { register } from 'app_a/util/notice';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { Forelet } from 'zu_gui/widget/forelet';

/** A line that a student says. */
export interface ChatLine {
    msg: string;
    /** Number of the student's portrait, such as "01". */
    imgIndex: string;
    top: number;
    idx: number;
    /** Unique while the game is open. */
    id: number;
    color?: string;
    opacity?: number;
}

const WIDGET_NAME = 'app_c-msg-msg';
const MAX_MESSAGES = 8;
/** Vertical positions of lines in layout units. At least two are free for each new line. */
const LANES = Array.from({ length: MAX_MESSAGES + 1 }, (_, lane) => 60 * lane);

export const chatMsgForelet = new Forelet();

let count = 0;

/** Shows what students say, in lines that drift over the school. */
export class ChatMsg extends WidgetWithDefaults<{ msgList: (ChatLine | null)[] }> {
    override create() {
        super.create();
        this.props = { msgList: Array(MAX_MESSAGES).fill(null) };
    }

    /** Adds a line, unless the maximum number is shown already. */
    say(msg: string, imgIndex: string) {
        const { msgList } = this.props;
        const idx = msgList.indexOf(null);
        if (idx < 0) return;
        const free = LANES.filter((lane) => !msgList.some((line) => line?.top === lane));
        const top = free[Math.floor(Math.random() * free.length)];
        msgList[idx] = { msg, imgIndex, top, idx, id: ++count };
        this.paint();
    }

    leave(idx: number) {
        this.props.msgList[idx] = null;
        this.paint();
    }
}

const barrage = () => chatMsgForelet.getWidget<ChatMsg>(WIDGET_NAME);

register('msg', ({ des, idx }: { des: string; idx: string }) => void barrage()?.say(des, idx));
register('barrageAnimEnd', (idx: number) => void barrage()?.leave(idx));
