import { frameAnimations, pictures, names as shared } from 'content/pictures/all';
import type { FrameAnimation, Picture } from 'content/pictures/picture';
import { wanted } from 'content/pictures/wanted';
import { tablePictures } from 'content/tables/pictures';
import { readRenders, renderNames } from './renders';
import { standIn } from './stand_in';

const UNKNOWN_SIZE: [number, number] = [160, 160];

export type Group = Record<string, Picture>;

/** Returns the name of an animation's frame, which is a single picture in the atlas. */
export const frameName = (film: string, index: number) => `${film}/${index}`;

const framesOf = (group: Record<string, FrameAnimation> = {}): Group =>
    Object.fromEntries(
        Object.entries(group).flatMap(([name, { frames }]) =>
            frames.map((frame, i): [string, Picture] => [frameName(name, i), frame]),
        ),
    );

/** Returns placeholders for pictures that don't exist, though tables use them or `wanted` lists them. */
function findMissing(drawn: Set<string>): Group {
    const asked = Object.fromEntries(tablePictures().map((name) => [name, UNKNOWN_SIZE]));
    const missing = Object.entries({ ...asked, ...wanted }).filter(([name]) => !drawn.has(name));
    return Object.fromEntries(missing.map(([name, size]) => [name, standIn(name, size)]));
}

/** Returns the pictures of the atlas by group, the aliases of pictures, and the names of missing ones. */
export function collect() {
    const renders = readRenders();
    const names: Record<string, string> = { ...shared, ...renderNames(renders) };
    const groups: Record<string, Group> = { ...pictures, facilities: renders };
    const drawn = new Set([...Object.values(groups), ...Object.values(frameAnimations), names].flatMap(Object.keys));
    const missing = findMissing(drawn);
    groups.missing = missing;
    for (const [group, own] of Object.entries(frameAnimations)) groups[group] = { ...groups[group], ...framesOf(own) };
    return { groups, names, missing: Object.keys(missing) };
}
