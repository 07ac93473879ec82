import { ClientDate } from 'app_a/util/client_date';
import { openWidgetAnim } from 'app_a/util/public.wcss';
import { floatOperation } from 'app_a/util/tool';
import { FREEACTIVE, MORNING, SECONDCLASS } from 'app_b/constant/school_con';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { getTime } from 'app_c/school_state/school_state';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { HandlerResult } from 'zu_utils/util/event';
import { type SkipNightBG, skipNightBGForelet } from './skip_night_bg';

interface Props {
    /** Game second of the day from which the rest of the night is skipped. */
    timeline: number;
    time: string;
    isShow: boolean;
}

const WIDGET_NAME = 'app_c-skip_night-client-skip_night';
/** Number of game seconds from 19:00 to the morning. */
const NIGHT_LENGTH = 345;
/** Duration of the countdown for `NIGHT_LENGTH` game seconds. */
const SKIP_TIME_MS = 5000;
const BEFORE_MIDNIGHT = 570;

export const skipNightForelet = new Forelet();

/** Returns the duration of the countdown in milliseconds. */
export function timeToSkip(sec: number) {
    const passed = sec < MORNING ? sec + SECONDCLASS : sec - BEFORE_MIDNIGHT;
    return SKIP_TIME_MS * floatOperation(FREEACTIVE - passed, NIGHT_LENGTH, 'div', 2);
}

/** Shows a countdown in real seconds while the night is being skipped. */
export class SkipNight extends PopUp<Props> {
    /** Timestamp at which the countdown reaches zero. */
    timer = 0;
    protected override panelId = 'content';

    override create() {
        super.create();
        followSchool(this, waitWidgetName.skip_night, skipNightForelet);
        this.props = { ...this.props, time: getTime().s, isShow: false };
        this.timer = ClientDate.now() + timeToSkip(this.props.timeline);
        PageManage.addPage(WIDGET_NAME, skipNightForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(this.panel);
    }

    setTime() {
        const seconds = Math.max(0, Math.round(floatOperation(this.timer - ClientDate.now(), 1000, 'div')));
        this.props.time = `00:${String(seconds).padStart(2, '0').slice(-2)}`;
        this.paint();
    }

    closePage() {
        this.shrinkAway(() => {
            for (const screen of [...skipNightForelet.widgets]) close(screen);
            EffectSceneModelManage.clearClock(() => {
                for (const ground of [...skipNightBGForelet.widgets] as SkipNightBG[]) ground.closePage();
            });
        });
        return HandlerResult.BREAK_OK;
    }
}
