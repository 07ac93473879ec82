/*
 * Checks how a text is cut into lines at a given width, using a ruler with fixed character widths.
 * A helper holds one text and gives back a function from width to the strings of its lines. A
 * table feeds it one text and width per row, and the last test calls one such function repeatedly
 * to exercise the kept lines.
 */
import { expect, it } from 'vitest';
import { Fonts, roughRuler } from './fonts';
import { Text } from './text';

/**
 * These numbers repeat `WHITE` in text.ts, which isn't exported, so both must change together.
 */
const NOWRAP = 1;
const PRE = 3;
const PRE_LINE = 4;

/** Chinese characters and emoji are 10 wide, others 5. */
function text(content: string, more: Partial<Text> = {}) {
    const made = Object.assign(new Text(new Fonts(roughRuler)), { size: 10, content }, more);
    return (room: number) => {
        const lines = made.breakInto(room);
        return lines.map(({ first, end }) => made.chars.slice(first, end).join(''));
    };
}

it.each<[content: string, room: number, lines: string[], more?: Partial<Text>]>([
    ['欢迎来到学校', 30, ['欢迎来', '到学校']],
    // closing marks don't begin a line, opening ones don't end it
    ['欢迎来，到学校', 30, ['欢迎', '来，到', '学校']],
    ['欢迎（来到）学校', 30, ['欢迎', '（来', '到）学', '校']],
    ['the bell rings', 40, ['the bell', 'rings']],
    ['the bell rings', 41, ['the bell', 'rings']],
    ['招揽8个学生', 35, ['招揽8个', '学生']],
    ['unbelievable', 30, ['unbeli', 'evable']],
    ['第一行\n第二行', 100, ['第一行 第二行']],
    ['第一行 \n 第二行', 100, ['第一行', '第二行'], { whiteSpace: PRE_LINE }],
    [' 第一行\n第二行', 20, [' 第一行', '第二行'], { whiteSpace: PRE }],
    ['欢迎来到学校', 30, ['欢迎来到学校'], { whiteSpace: NOWRAP }],
    ['欢迎来到学校', 30, ['欢', '迎来', '到学', '校'], { indent: 15, letterSpacing: 2 }],
    ['', 30, ['']],
    // ideographic and no-break spaces are kept
    ['\u3000欢迎\n', 100, ['\u3000欢迎']],
    ['\u00a0第\u00a0一课 ', 30, ['\u00a0第\u00a0一', '课']],
    ['家👩‍🏫', 100, ['家👩‍🏫']],
])('breaks "%s" into %i units', (content, room, lines, more) => {
    expect(text(content, more)(room)).toEqual(lines);
});

it('breaks lines again when the available width changes', () => {
    // All calls share one `Text`. The unlimited line is 60 wide, so it is reused for 60; 20 forces
    // three lines, and the second 60 must wrap afresh.
    const breaks = text('欢迎来到学校');
    expect(breaks(Number.POSITIVE_INFINITY)).toHaveLength(1);
    expect(breaks(60)).toHaveLength(1);
    expect(breaks(20)).toHaveLength(3);
    expect(breaks(60)).toHaveLength(1);
});
