import { getMap } from 'app_a/util/cfg_map';
import { subjects_cfg } from 'app_b/cfg/school_timeline/school_timeline.struct';

/** The column of the timetable for each day of a term. */
const FIELDS = ['first', 'second', 'third', 'last'] as const;

let current = 'Chinese';
let names: Map<string, string> | undefined;

/** Subject of the current lesson. Set one game second before the lesson begins. */
export const SubjectManage = {
    getFieldByDay(day: number) {
        return FIELDS[day - 1] as (typeof FIELDS)[number] | undefined;
    },

    setSubject(subject: string) {
        current = subject;
    },

    getCurrSubject() {
        return current;
    },

    /** Returns the current subject's name for players. */
    getCurrShowSub(): string | Error {
        if (!names) {
            const rows = getMap(subjects_cfg);
            if (!rows) return new Error('get subjects_cfg error');
            names = new Map([...rows.values()].map(({ subject, name }) => [subject, name]));
        }
        return names.get(current) ?? current;
    },
};
