/*
 * Checks the style parsers through `Tools`, mostly with a table of property, text and expected
 * value. `console.warn` is replaced for each test by a function that collects the messages, so a
 * test can demand a warning or demand silence. Further tests cover gradients, animations,
 * interpolation between keyframes and the two-way map of short codes.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { StyleMap, Tools } from './tools';

/**
 * Plain numbers instead of the enum, so that renumbering the enum makes these tests fail.
 */
const [PIXEL, PERCENT, AUTO] = [0, 1, 2];
const none = undefined;

let warnings: string[];
beforeEach(() => {
    // A new list for each test keeps warnings from one row out of the next.
    warnings = [];
    // The arguments are joined without a separator, so expected texts must match the parts run
    // together. Nothing reaches the real console.
    vi.spyOn(console, 'warn').mockImplementation((...parts) => warnings.push(parts.join('')));
});
afterEach(() => {
    // Puts the real `console.warn` back.
    vi.restoreAllMocks();
});

// Leaving out the fourth entry is a check too: such a row must produce no warning at all. A given
// warning needs to be just a part of the message.
it.each<[property: string, text: string, value: unknown, warning?: string]>([
    ['width', '0', [PIXEL, 0]],
    ['width', '10', [PIXEL, 0], '无效 lengthData : 10, 设置为默认 0%'],
    ['width', ' auto ', [AUTO, 0]],
    ['width', '50%', [PERCENT, 0.5]],
    ['width', 'px', [PIXEL, 0]],
    ['width', '5PX', [PIXEL, 0], '无效 lengthData'],
    ['borderRadius', '50%', 0.5],
    ['fontSize', '24px', 24],

    ['color', '#fc0', [1, 0.8, 0, 1]],
    ['color', '#ffcc0080', [1, 0.8, 0, 0.502]],
    ['color', '#abcd', [0, 0, 0, 1]],
    ['color', 'red', [0, 0, 0, 0], '无效 RGBA : red'],
    ['color', 'rgba(255, 128, 0, 0.5)', [1, 0.502, 0, 0.5]],
    ['color', 'rgb(300,0,0)', [1.1765, 0, 0, 1]],

    ['fontWeight', 'normal', 600],
    ['fontWeight', 'bolder', 900],
    ['fontWeight', '450', 500, '无效 FontWeight : 450'],
    ['justifyContent', 'space-evenly', 5],
    ['justifyContent', 'left', 0, '无效 justifyContent : left'],
    ['flexDirection', 'constructor', none, '无效 flexDirection'],
    ['alignSelf', 'center', 3],
    ['whiteSpace', ' nowrap', 5, '无效 WhiteSpace'],
    ['visibility', 'hidden', false],
    ['pointerEvents', 'none', 1],
    ['pointerEvents', 'auto', 2],
    ['opacity', '', 0],
    ['opacity', 'abc', 1, '无效 opacity : abc'],
    ['zIndex', 'abc', none, '无效 zIndex : abc'],

    ['margin', '5px', [[PIXEL, 5], none, none, none, none]],
    ['margin', '10px 20px', [none, [PIXEL, 10], [PIXEL, 20], [PIXEL, 10], [PIXEL, 20]]],
    ['margin', '0 auto', [none, [PIXEL, 0], [AUTO, 0], [PIXEL, 0], [AUTO, 0]]],
    [
        'border',
        '1px solid #fc0',
        [
            [PIXEL, 1],
            [1, 0.8, 0, 1],
        ],
    ],
    ['boxShadow', '#fc0 1px 2px 10px', [1, 2, [1, 0.8, 0, 1], 10, 0]],
    ['boxShadow', '#fc0 1px 2px', none, 'Shadow 错误'],
    ['textShadow', '#fc0 1px 2px 10px', [1, 2, [1, 0.8, 0, 1], 10]],
    ['textStroke', '1px #fc0', [1, 1, 0.8, 0, 1]],

    ['borderImageSlice', '10% fill', [0.1, 0.1, 0.1, 0.1, 1, PERCENT]],
    ['borderImageSlice', '10% 20%', [0.1, 0.2, 0.1, 0.2, 0, PERCENT]],
    ['imageClip', '10px 20px', [10, 20, 10, 20, PIXEL]],
    ['imageClip', 'auto', [0, 0, 0, 0, AUTO]],
    ['borderImageRepeat', 'round', [2, 2]],
    ['borderImageRepeat', 'space', [3, 3], '无效 BorderImageRepeat : space'],
    ['borderImage', 'url(a.png) 30 10 round', ['a.png', 0.3, 0.1, 0.3, 0.1, 2]],
    ['backgroundImage', 'url(a.png)', 'a.png'],
    ['filter', 'hsi(0, -100, 20)', [0, 0, -100, 20]],
    ['filter', 'blur(2px)', none],

    [
        'transform',
        'translate(10px, 20px) rotate(30deg)',
        [
            {
                t: 't',
                d: [
                    [PIXEL, 10],
                    [PIXEL, 20],
                ],
            },
            { t: 'r', d: 30 },
        ],
    ],
    [
        'transform',
        'translateY(0)',
        [
            {
                t: 't',
                d: [
                    [PIXEL, 0],
                    [PIXEL, 0],
                ],
            },
        ],
    ],
    ['transform', 'scale(1.2, 0.8)', [{ t: 's', d: [1.2, 0.8] }]],
    ['transform', 'rotateX(45deg)', [{ t: 'r', d: 0 }]],
    ['transform', 'matrix(1,0,0,1,0,0)', []],
    ['transform', 'none', [], '无效 transform : none'],
    ['transform', 'skew(10deg)', [{ t: 's', d: [1, 1] }]],
    [
        'translate',
        '10px',
        [
            [PIXEL, 10],
            [PIXEL, 10],
        ],
    ],
    ['scale', '1.2, 0.8', [1.2, 0.8]],
    ['rotate', '45deg', 45],
    [
        'transformOrigin',
        '0px 50%',
        [
            [PIXEL, 0],
            [PERCENT, 0.5],
        ],
    ],
])('%s: "%s"', (property, text, value, warning) => {
    expect(Tools.analy(property, text)).toEqual(value);
    // A row may cause more than one warning, so this sets a lower limit; the text is then looked
    // for in the first one.
    expect(warnings.length).toBeGreaterThanOrEqual(warning ? 1 : 0);
    if (warning) expect(warnings[0]).toContain(warning);
    else expect(warnings).toEqual([]);
});

// The expected stops are groups of five numbers: four channels and a position. In the second row
// the middle colour has no position, so it is placed at 1 and the third colour is dropped. The
// angles are the CSS ones minus 90.
it.each([
    ['linear-gradient(90deg, #fff, #000)', 0, [1, 1, 1, 1, 0, 0, 0, 0, 1, 1]],
    ['linear-gradient(0deg, #fff, #000, #fff)', -90, [1, 1, 1, 1, 0, 0, 0, 0, 1, 1]],
    ['linear-gradient(45deg, #fff 20%, #000 80%)', -45, [1, 1, 1, 1, 0.2, 0, 0, 0, 1, 0.8]],
])('reads %s', (text, direction, stops) => {
    const gradient = Tools.background(text)!;
    expect(gradient.direction).toBe(direction);
    // The stops are 32-bit floats, in which 0.2 and 0.8 aren't exact. Rounding to four decimals
    // makes them comparable.
    expect(Array.from(gradient.color_and_positions, Tools.clipFloat)).toEqual(stops);
});

it('reads radial gradients and rejects plain colours', () => {
    // The centre is expected as fractions. No size is named in the text, so the size is the
    // default.
    expect(Tools.background('radial-gradient(circle at 30% 40%, #fff, #000)')).toMatchObject({
        shape: 0,
        center_x: 0.3,
        center_y: 0.4,
        size: 3,
    });
    // A plain colour is no gradient; it gives undefined instead of a gradient with one stop.
    expect(Tools.background('#fff')).toBeUndefined();
});

it('reads animations of exactly seven words', () => {
    // The order is name, duration, timing, delay, count, direction, fill mode. Times come out in
    // milliseconds, so 0.5s is 500, and 'infinite' becomes -1.
    const [pop, shake] = Tools.animation('pop 0.5s linear 100ms infinite normal both, shake 2s sin 0s 1 reverse none');
    expect(pop).toEqual({
        name: 'pop',
        duration: 500,
        timingFunction: 'linear',
        delayTime: 100,
        iteration: -1,
        direction: 'normal',
        fillMode: 'both',
    });
    expect(shake).toMatchObject({ name: 'shake', duration: 2000, iteration: 1 });
    // With six words the animation is left out entirely; no default is filled in for the missing
    // one.
    expect(Tools.animation('pop 1s linear 0s 1 normal')).toEqual([]);
});

it('interpolates between two keyframes in the unit of the first', () => {
    // Halfway between 10 and 20 is 15, and the percent unit of the second value is ignored rather
    // than converted.
    expect(Tools.mixILengthData(0.5, [PIXEL, 10], [PERCENT, 20])).toEqual([PIXEL, 15]);
    // Mixed values are rounded to four decimals, so a third is 0.3333.
    expect(Tools.mixIVector2(1 / 3, [0, 0], [1, 1])).toEqual([0.3333, 0.3333]);
    const from = Tools.readTransform(Tools.transform('scale(0) translateY(-50px)'));
    // No second transform is passed, so the mix runs towards the neutral one: scale 0 goes halfway
    // to 1, and -50 pixels halfway to 0.
    expect(Tools.mixEnumTransformData(0.5, from)).toEqual({
        r: 0,
        t: [
            [PIXEL, 0],
            [PIXEL, -25],
        ],
        s: [0.5, 0.5],
    });
});

it('knows the short codes in keyframe files', () => {
    // The map works both ways: 'width' leads to 'e8' and 'e8' back to 'width'. Not every name
    // leads to a short code, as `borderImageSlice` shows.
    expect([StyleMap.width, StyleMap.e8, StyleMap.borderImageSlice, StyleMap.objectFit]).toEqual([
        'e8',
        'width',
        'border-image-slice',
        'f4',
    ]);
    // Expects 155 keys, counting both directions, so adding or removing an entry means updating
    // this number.
    expect(Object.keys(StyleMap)).toHaveLength(80 * 2 - 5);
});
