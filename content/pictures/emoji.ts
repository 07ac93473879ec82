import { createRequire } from 'node:module';
import { resolve } from 'node:path';

type Icon = { body: string; width?: number; height?: number };
type IconSet = Icon & { icons: Record<string, Icon> };

/** It weighs a hundred megabytes: as a module it is read once, however often the pictures are edited. */
const readSet = (): IconSet => createRequire(resolve('package.json'))('@iconify-json/fluent-emoji/icons.json');

/** A picture of an open set, drawn into a square of 256. */
export function emoji(name: string): string {
    const set = readSet();
    const icon = set.icons[name];
    if (!icon) throw new Error(`the icon set has no ${name}`);
    const { body, width = set.width, height = set.height } = icon;
    return `<svg width="256" height="256" viewBox="0 0 ${width} ${height}">${body}</svg>`;
}
