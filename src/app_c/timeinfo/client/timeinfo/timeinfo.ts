import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { DIRECTION, openWidgetAnimOff } from 'app_a/util/public.wcss';
import { COOKING, DINNER, MORNING, SHOPAM, THIRDCLASS } from 'app_b/constant/school_con';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import type { TimeProcessInfo } from 'app_b/scene/component/timeline_c';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { moveToSecondOrgPre } from 'app_b/utils/school_scene_show_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import {
    getProgress,
    getScheduleList,
    getShownTime,
    getTime,
    type ScheduleItem,
    schoolScheduleMap,
} from 'app_c/school_state/school_state';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { HandlerResult } from 'zu_utils/util/event';

interface Props {
    currentTer: number;
    currentDay: number;
    currentTimeN: number;
    currentTimeS: string;
    timeFormat: { s: string; n: TimeProcessInfo };
    schedule: ScheduleItem[];
    /** The current items. */
    scheduleList: ScheduleItem[];
    /** Elapsed share of each current item. */
    progress: number[];
    /** Whether the first guide shows how to close the page. Before that, the page can't be closed during this guide. */
    showTips: boolean;
}

const WIDGET_NAME = 'app_c-timeinfo-client-timeinfo-timeinfo';
const LESSON = '上课';
const SLIDE_DISTANCE = 980;
const SLIDE_MS = 250;
const Talk = { opened: 112000, closed: 113000 } as const;

export const timeInfoForelet = new Forelet();

/** Items that continue after another one has begun: start and end of the overlap, and the item's id. */
const PARALLEL_ITEMS: [from: number, to: number, id: number][] = [
    [COOKING, SHOPAM, 2],
    [SHOPAM, DINNER, 3],
    [DINNER + 30, THIRDCLASS, 6],
];

/** Returns the items that run at a second of the day. Replaces the title of a running lesson by its subject. */
export function getScheduleListByTime(
    sec: number,
    schedule: ScheduleItem[],
    places: ReadonlyMap<number, number>,
): ScheduleItem[] {
    const byId = (id: number) => schedule[places.get(id) ?? -1];
    const current = sec < MORNING ? byId(15) : schedule.filter(({ start }) => start <= sec).pop();
    const beside = PARALLEL_ITEMS.find(([from, to]) => from <= sec && sec < to);
    const running = [current, beside && byId(beside[2])].filter((item) => item !== undefined);
    for (const item of running) if (item.title === LESSON) item.title = String(SubjectManage.getCurrShowSub());
    return running;
}

/** Schedule of the school's day, with the current items first. */
export class Timeinfo extends PopUp<Props, { newbie: NewBieStepStorC }> {
    override create() {
        super.create();
        PageManage.addPage(WIDGET_NAME, timeInfoForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
        followSchool(this, waitWidgetName.time_info, timeInfoForelet);
        this.state = { newbie: save_con.world.single(NewBieStepStorC) };
        const { s, n } = getTime();
        this.props = { showTips: false, schedule: getScheduleList(n.sec).list } as unknown as Props;
        this.read(s, n);
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnimOff(this.panel, SLIDE_MS, () => this.arrive(), DIRECTION.negativeY, SLIDE_DISTANCE);
    }

    setTime(text: string, clock: TimeProcessInfo) {
        this.read(text, clock);
        this.paint();
    }

    closePage() {
        const { isNewbie } = this.state.newbie;
        if (this.isClosing || (isNewbie && !this.props.showTips)) return HandlerResult.BREAK_OK;
        this.props.showTips = false;
        this.paint();
        this.slideAway(SLIDE_DISTANCE, () => {
            close(this);
            if (!isNewbie) return;
            moveToSecondOrgPre('school01$cla01');
            startDialog(Talk.closed);
        });
        return HandlerResult.BREAK_OK;
    }

    private arrive() {
        const answer = (what: unknown) => {
            if (what !== 'closeTime') return;
            this.props.showTips = true;
            this.paint();
        };
        register('showTips', answer, this);
        if (!this.state.newbie.isNewbie) return;
        const timer = setTimeout(() => startDialog(Talk.opened), 500);
        this.atEnd(() => clearTimeout(timer));
    }

    private read(time: string, clock: TimeProcessInfo) {
        const { text, sec } = getShownTime(time, clock.sec);
        const scheduleList = getScheduleListByTime(sec, this.props.schedule, schoolScheduleMap);
        Object.assign(this.props, {
            currentTer: clock.ter,
            currentDay: clock.day,
            currentTimeN: sec,
            currentTimeS: text,
            timeFormat: { s: time, n: clock },
            scheduleList,
            progress: scheduleList.map((item) => getProgress(sec, item)),
        });
    }
}
