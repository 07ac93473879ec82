import { readFileSync } from 'node:fs';
import { SourceError } from 'zu_gui/compile/sections';
import type { Pictures } from '../pictures/table';
import type { Source } from './sources';
import { allowed } from './words';

type Config = Record<string, unknown>;

const rootTemplates = ['src/app_a/root/root.tpl', 'src/zu_gui/root/root.tpl'];

/** Returns the names of the layers in which screens can open. */
export function readGroups(): Set<string> {
    const groups = new Set<string>();
    for (const file of rootTemplates) {
        try {
            for (const [, name] of readFileSync(file, 'utf8').matchAll(/group="(\w+)"/g)) groups.add(name);
        } catch {
            // `src/app_a/root/root.tpl` may be missing: the GUI works without the game
        }
    }
    return groups;
}

const lineOf = (text: string, at: number) => text.slice(0, Math.max(at, 0)).split('\n').length - 1;

function parse(text: string): Config {
    try {
        return JSON.parse(text);
    } catch (error) {
        const { message } = error as Error;
        const at = /position (\d+)/.exec(message);
        throw new SourceError(`invalid JSON: ${message}`, lineOf(text, Number(at?.[1] ?? text.length)));
    }
}

/** Reads the configuration of a screen. A configuration without a template lists images. */
export function readConfig(source: Source, groups: Set<string>, pictures: Pictures): Config {
    const text = source.cfg!;
    const config = parse(text);
    const { group } = config;
    if (source.tpl !== undefined) {
        if (group === undefined || groups.has(group as string)) return config;
        throw new SourceError(
            `there is no group ${group}; ${allowed(String(group), groups)}`,
            lineOf(text, text.indexOf('"group"')),
        );
    }
    for (const [name, size] of Object.entries(config)) {
        const line = lineOf(text, text.indexOf(`"${name}"`));
        pictures.check(name, line);
        const { showW, showH } = (size ?? {}) as { showW?: unknown; showH?: unknown };
        if (size === true || (typeof showW === 'number' && typeof showH === 'number')) continue;
        throw new SourceError(`${name} is shown as true or as {"showW": 10, "showH": 10}`, line);
    }
    return config;
}
