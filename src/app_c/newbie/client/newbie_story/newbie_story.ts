import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { closeWidgetAnim } from 'app_a/util/public.wcss';
import { DiaEvent } from 'app_b/constant/dialogues_constent';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { GUIDE_OVER, guideNow } from 'app_b/utils/guide_tool';
import { followTarget } from 'app_b/utils/school_scene_show_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { Forelet } from 'zu_gui/widget/forelet';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';
import type { Layout } from '../dialogue_box/dialogue_box';
import { action, dialoguesInit, exts, getDaiMap } from '../dialogues_sys/dialogues_util';
import type { Line } from '../dialogues_sys/talk';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/newbie/client/newbie_story/newbie_story': typeof import('app_c/newbie/client/newbie_story/newbie_story');
    }
}

export const WIDGET_NAME = 'app_c-newbie-client-newbie_story-newbie_story';

/**
 * Layouts by group of lines. "high" keeps the lower half of the screen visible, "left" the marks at the right of the
 * exam report. In the greeting, the secretary may cover the school.
 */
const LAYOUTS: Record<number, Layout> = {
    100000: 'large',
    112000: 'high',
    128000: 'high',
    151000: 'left',
    153000: 'left',
    154000: 'left',
    157000: 'high',
    158000: 'high',
};
const START_DELAY_MS = 200;
const TAP_PAUSE_MS = 200;
const LETTER_INTERVAL_MS = 20;
const PROFIT_HINT_MS = 3500;

interface Props {
    /** Id of the group of lines. */
    Newbie: number;
    /** Number of the dialogue table with the group. Without it, the loaded table is used. */
    diaType?: number;
    isDeep: boolean;
    isModel: boolean;
    dialogues: Partial<Line> | typeof DiaEvent.over;
    /** The part of the line that is typed so far. */
    content: string;
    /** Whether a finger points at the income. */
    showProfit: boolean;
}

interface Hud {
    change(props: { timeshow: boolean }): void;
    noviceFinish(): void;
}

export const newbieForelet = new Forelet();

/** Types what the secretary says. A tap completes the line, another one goes on to the next line. */
export class newbieStory extends Widget<Props> {
    private debounce = true;
    /** Whether the dialogue has ended. Its screen may still be fading out. */
    isClosed = false;
    private typing?: ReturnType<typeof setInterval>;
    private waiting?: ReturnType<typeof setTimeout>;

    override setProps(props: Props) {
        this.props = props;
        dialoguesInit(props.diaType);
        Object.assign(this.props, { showProfit: false, content: '', dialogues: getDaiMap(props.Newbie) });
    }

    override create() {
        super.create();
        this.atEnd(() => {
            const isSentAway = !this.isClosed;
            this.isClosed = true;
            this.stop();
            // If other code removes the dialogue, a running guide repeats its step. Without a guide, nothing else would
            // restart the clock.
            if (isSentAway && !guideNow(save_con.world.single(NewBieStepStorC))) pauseFrameTime(false);
        });
    }

    override firstPaint() {
        super.firstPaint();
        this.waiting = setTimeout(() => {
            this.showContent();
            this.debounce = false;
        }, START_DELAY_MS);
    }

    get layout() {
        return LAYOUTS[this.props.Newbie];
    }

    get mood() {
        return this.line?.mood ?? 'weixiao';
    }

    showContent(repaint = true) {
        clearInterval(this.typing);
        const text = this.line?.content ?? '';
        let written = 0;
        this.typing = setInterval(() => {
            written++;
            this.props.content = text.slice(0, written);
            if (written >= text.length) clearInterval(this.typing);
            if (repaint) this.paint();
        }, LETTER_INTERVAL_MS);
    }

    stopShow() {
        if (this.debounce || this.isClosed) return;
        this.debounce = true;
        this.waiting = setTimeout(() => {
            this.debounce = false;
        }, TAP_PAUSE_MS);
        clearInterval(this.typing);
        const text = this.line?.content ?? '';
        if (this.props.content !== text) {
            this.props.content = text;
            this.paint();
            return;
        }
        this.props.dialogues = action(undefined, this) ?? DiaEvent.over;
        this.props.content = '';
        if (this.line) this.showContent(!!this.line.content);
        else this.leave();
    }

    /** Fades the dialogue out, then closes it. */
    closePage() {
        if (this.isClosed) return;
        this.isClosed = true;
        this.stop();
        const content = this.tree && findNodeByAttr(this.tree, 'id', 'content');
        if (content) closeWidgetAnim(content, () => this.ok?.(), false);
        else this.ok?.();
    }

    /** Skips the first guide and the exam guide. */
    jumpOver() {
        this.stop();
        followTarget(null);
        const record = save_con.world.single(NewBieStepStorC);
        record.isNewbie = false;
        record.middleEaxmStep = GUIDE_OVER;
        record.step++;
        pauseFrameTime(false);
        exts.newbieOver();
        this.leave();
        const hud = findScreen<Hud>('app_c-main-client-main');
        hud?.change({ timeshow: true });
        hud?.noviceFinish();
        return true;
    }

    pointAtProfit(on: boolean) {
        this.props.showProfit = on;
        this.paint();
    }

    private get line() {
        const { dialogues } = this.props;
        return dialogues === DiaEvent.over ? undefined : dialogues;
    }

    private stop() {
        clearInterval(this.typing);
        clearTimeout(this.waiting);
    }

    private leave() {
        this.isClosed = true;
        this.ok?.();
    }
}

const openStory = () => newbieForelet.getWidget(WIDGET_NAME) as newbieStory | undefined;

export const jumpOveNewbie = () => openStory()?.jumpOver();

register('showProfit', (on) => {
    const story = openStory();
    if (!story) return;
    story.pointAtProfit(!!on);
    setTimeout(() => openStory()?.pointAtProfit(false), PROFIT_HINT_MS);
});
