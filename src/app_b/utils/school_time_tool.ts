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

function logInvalid(message: string, value: number): null {
    if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log(message, value);
    return null;
}

/** Returns the game seconds before a term. The first term is shorter than the others. */
const startOfTerm = (term: number) => (term > 1 ? (term - 1) * TERM_SECOND - (TERM_SECOND - FIRST_TERM_SECOND) : 0);

/** Converts the total of game seconds to term, day and second. The last second of a day still belongs to that day. */
export function timeAfter(total: number): TimeProcessInfo {
    const ter = Math.max(1, Math.ceil((total - FIRST_TERM_SECOND) / TERM_SECOND) + 1);
    const inTerm = total - startOfTerm(ter);
    const day = Math.ceil(inTerm / SECONDS);
    return { ter, day, sec: inTerm - (day - 1) * SECONDS };
}

/** Returns the total of game seconds now, or at second `sec` of the current day. */
export function getTotalSec({ schoolTimeInfo }: TimelineC, sec?: number): number {
    const { ter, day } = schoolTimeInfo;
    return startOfTerm(ter) + (day - 1) * SECONDS + (sec || schoolTimeInfo.sec);
}

/** Whether a term ends with this day: the students then leave the school permanently. */
export const isLastDay = ({ ter, day }: TimeProcessInfo) => day === (ter > 1 ? TERM : FIRST_TERM_SECOND / SECONDS);

/** Formats a second of the day as the time that players see, such as "08:30". */
export function getGameTime(sec: number): string {
    const hour = Math.floor(sec / HOUR);
    const minute = 2 * (sec - HOUR * hour);
    return [hour % 24, minute].map((part) => String(part).padStart(2, '0')).join(':');
}

/** Returns the row of the timeline that begins at a second of the day. */
export function getTimeline(sec: number): school_timeline_cfg | undefined | null {
    return sec > SECONDS ? logInvalid('无效的秒数', sec) : getTimeLineBySec(sec);
}

export function getTimelineByDay(row: school_timeline_cfg, day: number): string | null {
    return day > TERM ? logInvalid('无效的天数', day) : row.behaviorDaily || null;
}

/** Returns the subject of the next lesson, and makes it the current one. */
export function getSubject({ schoolTimeInfo: { day, sec } }: Pick<TimelineC, 'schoolTimeInfo'>): string | null {
    const lesson = [...getTimeTable().values()].find(({ time }) => time >= sec);
    const field = SubjectManage.getFieldByDay(day);
    if (!lesson || !field) return logInvalid('getTimeTable error : time is ', sec);
    SubjectManage.setSubject(lesson[field]);
    return lesson[field];
}

/** Pauses the school's clock, or resumes it. */
export function pauseFrameTime(pause: boolean, single = save_con.world.single(PauseSingle)) {
    if (pause) single.pause(now());
    else single.unpause(now());
}
