import { readFileSync, statSync } from 'node:fs';
import { SourceMap } from 'node:module';
import { join } from 'node:path';

const maps = new Map<string, { time: number; map: SourceMap }>();

const mapOf = (site: string, bundle: string) => {
    const file = join(site, 'maps', `${bundle}.js.map`);
    const time = statSync(file, { throwIfNoEntry: false })?.mtimeMs;
    if (!time) return undefined;
    let entry = maps.get(file);
    if (entry?.time !== time) {
        entry = { time, map: new SourceMap(JSON.parse(readFileSync(file, 'utf8'))) };
        maps.set(file, entry);
    }
    return entry.map;
};

const place = /https?:\/\/[^\s/]+\/(\w+)\/\1\.js(?:\?\w+)?:(\d+):(\d+)/g;
const loaderLine = /^.*src\/zu_sys\/util\/loader\.ts.*\n?/gm;

/**
 * Replaces the positions in a page's stack trace by those in the sources, and removes the lines of the module loader.
 */
export const traceToSources = (stack: string, site: string) =>
    stack
        .replace(place, (address, bundle, line, column) => {
            const entry = mapOf(site, bundle)?.findEntry(Number(line) - 1, Number(column) - 1);
            if (!entry || !('originalLine' in entry)) return address;
            return `${entry.originalSource}:${entry.originalLine + 1}:${entry.originalColumn + 1}`;
        })
        .replace(loaderLine, '');
