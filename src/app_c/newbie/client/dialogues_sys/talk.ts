import { getMap } from 'app_a/util/cfg_map';
import { Dialogues } from 'app_b/cfg/school_dialogues/dialogues.struct';
import { Library } from 'app_b/cfg/school_dialogues/library.struct';
import { Principal } from 'app_b/cfg/school_dialogues/principal.struct';
import { Signup } from 'app_b/cfg/school_dialogues/signup.struct';
import { DiaEvent } from 'app_b/constant/dialogues_constent';

export type Line = Pick<Dialogues, 'tid' | 'mood' | 'content' | 'event'>;

const TABLES = [Dialogues, Principal, Signup, Library];
const GROUP = 1000;

const groups = new Map<number, Line[]>();
let opened = 0;
let group: Line[] = [];
let position = 0;

/** The loaded dialogue table and the current line. One table is loaded at a time. */
export const talk = {
    /** Loads the table of a kind of dialogue, unless it is loaded already. Without a kind, the loaded table stays. */
    load(kind?: number) {
        if (kind === undefined || (groups.size && kind === opened)) return;
        groups.clear();
        opened = kind;
        const table = TABLES[kind - 1];
        for (const line of (table && getMap(table)?.values()) ?? []) {
            const key = line.tid - (line.tid % GROUP);
            const lines = groups.get(key);
            if (lines) lines.push(line);
            else groups.set(key, [line]);
        }
    },

    unload() {
        position = 0;
        groups.clear();
    },

    lines: () => [...groups.values()].flat(),

    /** Selects a group and returns its first line. */
    begin(key: number): Partial<Line> {
        group = groups.get(key) ?? [];
        position = 0;
        return group[0] ?? {};
    },

    current: (): Line | undefined => group[position],

    /** Returns the next line. After the last one, returns `over` and goes back to the first. */
    next(): Line | typeof DiaEvent.over {
        if (position >= group.length - 1) {
            position = 0;
            return DiaEvent.over;
        }
        position++;
        return group[position];
    },

    rewind() {
        position = 0;
    },

    /** Selects a line of the group. If there is no such line, `next` returns the first one. */
    goTo(tid: number) {
        position = group.findIndex((line) => line.tid === tid);
    },

    goToEnd() {
        position = Math.max(0, group.length - 1);
    },
};
