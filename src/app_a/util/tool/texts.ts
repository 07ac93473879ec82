import { ClientDate } from 'app_a/util/client_date';
import { randomInt } from 'zu_utils/math/math';

const twoDigits = (value: number) => String(value).padStart(2, '0');

export function formatTime(seconds: number): string {
    const parts = [seconds / 3600, (seconds % 3600) / 60, seconds % 60];
    return parts.map((part) => twoDigits(Math.floor(part))).join(':');
}

export function toThousands(value?: number | null): string {
    return String(value ?? 0).replace(/\B(?=(\d{3})+$)/g, ',');
}

export function formatTitle(text: string, length: number): string {
    return text.length > length ? `${text.slice(0, length)}...` : text;
}

const UNITS: [size: number, name: string][] = [
    [1e9, 'b'],
    [1e6, 'm'],
    [1e3, 'k'],
];

export function unitConvert(value: number): string {
    const unit = UNITS.find(([size]) => value >= size);
    return unit ? (Math.floor(value / (unit[0] / 10)) / 10).toFixed(1) + unit[1] : String(value);
}

export function numberConvert(value: number): string {
    if (value >= 1e7) return `${Math.floor(value / 1e7)}万贯`;
    return value >= 1e3 ? `${Math.floor(value / 1e3)}贯` : String(value);
}

/** Rounds down to the digits before the first thousands separator: 98765 becomes 98000. */
export function numberFloor(value: number): number {
    const digits = String(BigInt(Math.floor(value)));
    const kept = digits.length % 3 || 3;
    return Number(digits.slice(0, kept).padEnd(digits.length, '0'));
}

/** Parses one to four numbers as the padding of a box. */
export function padding(text: string): Record<string, number> {
    const [top, right = top, bottom = top, left = right] = text.split(' ').map(Number);
    const sides = { paddingTop: top, paddingRight: right, paddingBottom: bottom, paddingLeft: left };
    return Object.fromEntries(Object.entries(sides).filter(([, size]) => size));
}

export function stroke(color = '#000', width = 2) {
    return { outlineColor: color, outlineWidth: width };
}

const FULL_WIDTH = /[\u4e00-\u9fa5。？！，、；：“”‘’（）《》〈〉【】『』「」﹃﹄〔〕…—～﹏￥]/;

/** Estimates the width of a text. Letters and digits take two thirds of a Chinese character. */
export function calcTextWidth(text: string, fontSize: number): number {
    let width = 0;
    for (const char of text) {
        if (char === '\n') continue;
        width += FULL_WIDTH.test(char) ? fontSize : fontSize - 3 * (fontSize / 9);
    }
    return width;
}

const UNIT_SECONDS = [1, 60, 3600, 86400];

/**
 * Formats a time by a pattern such as "x时x分x秒". Leaves out the units before the first one above 0, unless `keepZeros`
 * is set.
 */
export function dateForm(seconds: number, format: string, keepZeros = false): string {
    const labels = format.split('x').slice(1).reverse();
    let rest = seconds;
    let text = '';
    for (const [i, label] of labels.entries()) {
        if (rest === 0 && !keepZeros) break;
        const share = i === labels.length - 1 ? rest : rest % UNIT_SECONDS[i + 1];
        text = share / UNIT_SECONDS[i] + label + text;
        rest -= share;
    }
    return text;
}

export function uuid(): string {
    return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) =>
        (place === 'x' ? randomInt(0, 15) : randomInt(8, 11)).toString(16),
    );
}

// ---- days

/** Whether two times are on the same day in UTC+8. `scale` is 1 for seconds and 1000 for milliseconds. */
export function isSameDay(a: number, b: number, scale = 1): boolean {
    const dayOf = (time: number) => Math.floor((time + ClientDate.EightHour * scale) / (ClientDate.OneDay * scale));
    return dayOf(a) === dayOf(b);
}

/** Whether two times, in seconds, are in the same week in UTC+8. Weeks begin on Monday. */
export function isSameWeek(a: number, b: number): boolean {
    const weekOf = (time: number) =>
        Math.floor((Math.floor((time + ClientDate.EightHour) / ClientDate.OneDay) + 3) / 7);
    return weekOf(a) === weekOf(b);
}

export function tomorrowZero(time: number): number {
    const today = Math.floor(time / ClientDate.OneDayMs) * ClientDate.OneDayMs;
    return today + ClientDate.OneDayMs - ClientDate.EightHourMs;
}
