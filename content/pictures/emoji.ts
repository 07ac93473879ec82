import { readFileSync } from 'node:fs';

type Icon = { body: string; width?: number; height?: number };
type IconSet = Icon & { icons: Record<string, Icon> };

let set: IconSet | undefined;

/** A picture of an open set, drawn into a square of 256. */
export function emoji(name: string): string {
    set ??= JSON.parse(readFileSync('node_modules/@iconify-json/fluent-emoji/icons.json', 'utf8')) as IconSet;
    const icon = set.icons[name];
    if (!icon) throw new Error(`the icon set has no ${name}`);
    const { body, width = set.width, height = set.height } = icon;
    return `<svg width="256" height="256" viewBox="0 0 ${width} ${height}">${body}</svg>`;
}
