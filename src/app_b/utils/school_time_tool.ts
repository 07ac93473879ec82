import { save_con } from 'app_a/cmd/data_con';
import type { school_timeline_cfg } from 'app_b/cfg/school_timeline/school_timeline.struct';
import { FIRST_TERM_SECOND, HOUR, SECONDS, TERM, TERM_SECOND } from 'app_b/constant/school_con';
import { getTimeLineBySec, getTimeTable } from 'app_b/ecs/utils/cfg_tool';
import type { TimelineC, TimeProcessInfo } from 'app_b/scene/component/timeline_c';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { PauseSingle } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';

const MODULE = 'app_b/utils/school_time_tool';

function refuse(why: string, value: number): null {
    if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log(why, value);
    return null;
}

/** How many game seconds were over when a term began. The first term is shorter. */
const startOfTerm = (term: number) => (term > 1 ? (term - 1) * TERM_SECOND - (TERM_SECOND - FIRST_TERM_SECOND) : 0);

/** Term, day and second by the game seconds that a school has lived. The last second of a day still belongs to it. */
export function timeAfter(total: number): TimeProcessInfo {
    const ter = Math.max(1, Math.ceil((total - FIRST_TERM_SECOND) / TERM_SECOND) + 1);
    const inTerm = total - startOfTerm(ter);
    const day = Math.ceil(inTerm / SECONDS);
    return { ter, day, sec: inTerm - (day - 1) * SECONDS };
}

/** The game seconds that the school has lived, or will have at another second of the same day. */
export function getTotalSec({ schoolTimeInfo }: TimelineC, sec?: number): number {
    const { ter, day } = schoolTimeInfo;
    return startOfTerm(ter) + (day - 1) * SECONDS + (sec || schoolTimeInfo.sec);
}

/** Whether a term ends with this day, and the students leave for good. */
export const isLastDay = ({ ter, day }: TimeProcessInfo) => day === (ter > 1 ? TERM : FIRST_TERM_SECOND / SECONDS);

/** The clock as players read it. */
export function getGameTime(sec: number): string {
    const hour = Math.floor(sec / HOUR);
    const minute = 2 * (sec - HOUR * hour);
    return [hour % 24, minute].map((part) => String(part).padStart(2, '0')).join(':');
}

/** What begins at a second of the day. */
export function getTimeline(sec: number): school_timeline_cfg | undefined | null {
    return sec > SECONDS ? refuse('无效的秒数', sec) : getTimeLineBySec(sec);
}

export function getTimelineByDay(row: school_timeline_cfg, day: number): string | null {
    return day > TERM ? refuse('无效的天数', day) : row.behaviorDaily || null;
}

/** The subject of the coming lesson. From now on it is the one that is taught. */
export function getSubject({ schoolTimeInfo: { day, sec } }: Pick<TimelineC, 'schoolTimeInfo'>): string | null {
    const lesson = [...getTimeTable().values()].find(({ time }) => time >= sec);
    const field = SubjectManage.getFieldByDay(day);
    if (!lesson || !field) return refuse('getTimeTable error : time is ', sec);
    SubjectManage.setSubject(lesson[field]);
    return lesson[field];
}

/** Stops the school's clock or lets it go on. */
export function pauseFrameTime(pause: boolean, single = save_con.world.single(PauseSingle)) {
    if (pause) single.pause(now());
    else single.unpause(now());
}
