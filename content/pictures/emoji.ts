import { createRequire } from 'node:module';
import { resolve } from 'node:path';

type Icon = { body: string; width?: number; height?: number };
type IconSet = Icon & { icons: Record<string, Icon> };

/** The icon set has a hundred megabytes. `require` caches it, so a running build reads it only once. */
const readSet = (): IconSet => createRequire(resolve('package.json'))('@iconify-json/fluent-emoji/icons.json');

/** Returns an icon of the Fluent Emoji set as an SVG element of 256 by 256. */
export function emoji(name: string): string {
    const set = readSet();
    const icon = set.icons[name];
    if (!icon) throw new Error(`the icon set Fluent Emoji has no icon "${name}"`);
    const { body, width = set.width, height = set.height } = icon;
    return `<svg width="256" height="256" viewBox="0 0 ${width} ${height}">${body}</svg>`;
}
