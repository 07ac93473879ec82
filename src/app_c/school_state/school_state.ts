import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { register } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { floatOperation } from 'app_a/util/tool';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { school_schedule_cfg } from 'app_b/cfg/school_state_conversion/schoolState_conversion.struct';
import {
    DINNER,
    FIRSTCLASS,
    MORNING,
    NIGHT,
    SECONDCLASS,
    SECONDS,
    SHOPAM,
    SHOPPM,
    THIRDCLASS,
} from 'app_b/constant/school_con';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { getGameTime } from 'app_b/utils/school_time_tool';
import { scaIconAnim } from 'app_c/widget/tool/anim';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';

// ---- the day's programme

export interface ScheduleItem {
    id: number;
    imgname: string;
    title: string;
    content: string;
    timeStateShow: string;
    timefirst: string;
    timeend: string;
    /** Start in game seconds of the day. */
    start: number;
    /** End in game seconds of the day. It is below the start if the item ends after midnight. */
    end: number;
}

let rows: school_schedule_cfg[] = [];
/** Index in the schedule by row id. */
export const schoolScheduleMap = new Map<number, number>();

function loadRows() {
    if (rows.length) return;
    rows = [...(getMap(school_schedule_cfg)?.values() ?? [])];
    for (const [place, { id }] of rows.entries()) schoolScheduleMap.set(id, place);
}

function itemOf({ time, timeRange, ...row }: school_schedule_cfg): ScheduleItem {
    const [timefirst, timeend] = time.split('-');
    const { id, imgname, title, content, timeStateShow } = row;
    const [start, end] = timeRange;
    return { id, imgname, title, content, timeStateShow, timefirst, timeend, start, end };
}

const byId = (list: ScheduleItem[], id: number) => list[schoolScheduleMap.get(id) ?? -1];

export function getTime() {
    const clock = save_con.world.single(TimelineC).schoolTimeInfo;
    return { s: getGameTime(clock.sec), n: clock };
}

/**
 * Converts the game time to the time that the clocks show. The first guide serves lunch early, so on the first day the
 * clocks show lunch time all morning.
 */
export function getShownTime(text: string, sec: number) {
    const isEarly = sec < DINNER && getTime().n.day < 2 && save_con.world.single(NewBieStepStorC).isNewbie;
    return isEarly ? { text: getGameTime(DINNER), sec: DINNER } : { text, sec };
}

export function getScheduleList(sec: number) {
    loadRows();
    const list = rows.filter(({ time }) => time).map(itemOf);
    const isNight = sec < MORNING || sec >= NIGHT;
    const item = isNight ? byId(list, 14) : list.filter(({ start, end }) => start <= sec && sec < end).pop();
    return { list, item };
}

/** Periods of the day, each with the item that is shown throughout, even if another one begins meanwhile. */
const MAIN_ITEMS: [from: number, to: number, id: number][] = [
    [0, MORNING, 15],
    [FIRSTCLASS, SHOPAM, 2],
    [SECONDCLASS, DINNER, 5],
    [DINNER, THIRDCLASS, 6],
    [THIRDCLASS, SHOPPM, 8],
];

const lastBegun = (list: ScheduleItem[], sec: number) => list.filter(({ start }) => start <= sec).pop();

function itemAt(list: ScheduleItem[], sec: number) {
    const main = MAIN_ITEMS.find(([from, to]) => from <= sec && sec < to);
    return (main && byId(list, main[2])) ?? lastBegun(list, sec);
}

/** Returns the elapsed share of an item. For items that end after midnight, returns the share of the whole night. */
export function getProgress(sec: number, { start, end }: Pick<ScheduleItem, 'start' | 'end'>): number {
    const length = end - start;
    if (length >= 0) return Math.abs(floatOperation(sec - start, length || 1, 'div', 2));
    const passed = sec < start ? sec + SECONDS - NIGHT : sec - start;
    return Math.abs(floatOperation(passed, SECONDS - NIGHT + MORNING, 'div', 2));
}

// ---- the panel

interface Props {
    schedule: ScheduleItem[];
    currentSchedule?: ScheduleItem;
    progress: number;
    currentTimeS: string;
    currentTimeN: number;
    /** Whether the first guide is skipping the night. */
    quicken: boolean;
    isNight: boolean;
    /** Whether a finger points at the panel. */
    showTips: boolean;
}

export const schoolStateForelet = new Forelet();

/** Shows the time of day and what the school is doing. */
export class SchoolState extends WidgetWithDefaults<Props, NewBieStepStorC> {
    override create() {
        super.create();
        followSchool(this, waitWidgetName.school_info, schoolStateForelet);
        this.state = save_con.world.single(NewBieStepStorC);
        const { s, n } = getTime();
        this.takeTime(s, n.sec);
        const { list, item } = getScheduleList(this.props.currentTimeN);
        this.setProps({ schedule: list, currentSchedule: item, quicken: false, isNight: false });
        this.updateProgress();
        register('showTips', this.answer, this);
    }

    setTime(text: string, sec: number) {
        this.takeTime(text, sec);
        this.props.currentSchedule = itemAt(this.props.schedule, this.props.currentTimeN);
        this.updateProgress();
        this.paint();
    }

    showNightTips(isNight: boolean) {
        if (this.props.isNight === isNight) return;
        this.props.isNight = isNight;
        this.paint();
    }

    /** Announces the item that has just begun, also one that begins during a lesson or lunch. */
    popTimeTips() {
        const { schedule, currentTimeN, currentSchedule } = this.props;
        const { timeStateShow: title } = lastBegun(schedule, currentTimeN) ?? currentSchedule ?? {};
        popNew('app_c-time_tips-time_tips', { title });
        scaIconAnim(this, 'icon', 1, 2, undefined, 400);
    }

    changeQuicken(quicken: boolean) {
        this.props.quicken = quicken;
        this.paint();
    }

    /** Opens the day's programme. */
    schedule() {
        if (this.state.isNewbie && !this.props.showTips) return;
        if (this.props.showTips) {
            this.props.showTips = false;
            this.paint();
            notify(this.parentNode, 'ev-showSche');
        }
        popNew('app_c-timeinfo-client-timeinfo-timeinfo');
    }

    private answer = (what: unknown) => {
        if (what === 'skipTime') this.changeQuicken(true);
        if (what === 'gotodinner') this.popTimeTips();
    };

    private takeTime(time: string, now: number) {
        const { text, sec } = getShownTime(time, now);
        this.setProps({ currentTimeS: text, currentTimeN: sec });
    }

    private updateProgress() {
        const { currentSchedule, currentTimeN } = this.props;
        this.props.progress = currentSchedule ? getProgress(currentTimeN, currentSchedule) : 0;
    }
}
