/*
 * Builds a still picture of a full game screen from absolutely placed plates, icons, texts and
 * bars. Small helpers turn names and numbers into `Node` lists, looking up pictures in the atlas,
 * and `add` passes these to `build`. Later elements lie over earlier ones, so the order of the
 * calls is part of the picture. Some of the elements are returned as handles for the caller.
 */
import type { Document } from 'zu_gui/engine/document';
import type { Element } from 'zu_gui/engine/element';
import type { Atlas } from './atlas';
import { build, type Node } from './page';

const inks: Record<string, string> = {
    blue: '#1d5e9b',
    red: '#a13420',
    green: '#25742b',
    purple: '#5a3d99',
    yellow: '#a85c06',
    teal: '#14695f',
};

/**
 * `stickers` takes the hue from the index, so moving a name in this list or in `faces` recolours
 * pictures and alters the reference image. The keys of `inks` count too, since `faces` ends with
 * them.
 */
export const icons = [
    ...['coin', 'trend', 'student', 'secret', 'lesson', 'happy', 'level', 'principal', 'bang', 'video', 'task'],
    ...['flyer', 'school', 'teacher', 'appoint', 'books', 'cards', 'chart'],
];
export const faces = ['plate', 'plate_s', 'paper', 'tag_red', ...Object.keys(inks).map((ink) => `btn_${ink}`)];

const px = (value: number) => `${value}px`;

/** Adds elements that look like the game's main screen, with pictures from one atlas. */
export function mainScreen(document: Document, atlas: Atlas) {
    const add = (node: Node, into: Element = document.body) => build(document, into, node);
    const at = (x: number, y: number, w?: number, h?: number) => ({
        position: 'absolute',
        left: px(x),
        top: px(y),
        ...(w === undefined ? {} : { width: px(w) }),
        ...(h === undefined ? {} : { height: px(h) }),
    });
    // Gives the top, right, bottom and left edges as percentages of the whole atlas. A picture of
    // 120 px at 4, 4 in an atlas of 2048 px has its edges at about 0.195%, 6.055%, 6.055% and
    // 0.195%. A name that is not in the atlas throws here.
    const clip = (name: string) => {
        const { x, y, w, h } = atlas.places.get(name)!;
        return [y, x + w, y + h, x].map((side) => `${(side / atlas.size) * 100}%`).join(' ');
    };
    const icon = (name: string, size: number, x: number, y: number): Node => [
        'div',
        { ...at(x, y, size, size), backgroundImage: atlas.path, imageClip: clip(name) },
    ];
    const face = (name: string, slices: number[], styles: Record<string, string>, ...content: Node[]): Node => {
        const { w, h } = atlas.places.get(name)!;
        // Slices are pixels in the order top, right, bottom, left, so the odd ones are shares of
        // the width and the even ones of the height. For a picture of 120 × 120, 27, 27, 33, 27
        // become 22.5%, 22.5%, 27.5%, 22.5%.
        const parts = slices.map((slice, side) => `${(slice / (side % 2 ? w : h)) * 100}%`);
        return [
            'div',
            {
                borderImageSource: atlas.path,
                borderImageClip: clip(name),
                borderImageSlice: `${parts.join(' ')} fill`,
                ...styles,
            },
            ...content,
        ];
    };
    const text = (content: string, size: number, color: string, more: Record<string, string> = {}): Node => [
        'span',
        { fontFamily: 'Title', fontSize: px(size), color, whiteSpace: 'nowrap', ...more },
        content,
    ];
    const stroked = (content: string, size: number, color: string, stroke: number, ink: string, more = {}) =>
        text(content, size, color, { textStroke: `${px(stroke * 2)} ${ink}`, ...more });
    const plate = (x: number, y: number, w: number, h: number, content = '', size = 40, pad = 0, color = '#ffffff') => {
        const small = h < 70;
        const slices = small ? [23, 23, 28, 23] : [38, 38, 44, 38];
        const label: Node[] = content ? [text(content, size, color)] : [];
        // The element is 6 px higher than `h` and the bottom padding takes up the same 6 px, so
        // the label is centred in the upper `h` pixels.
        const place = { ...at(x, y, w, h + 6), alignItems: 'center', padding: `0px 0px 6px ${px(pad)}` };
        return add(face(small ? 'plate_s' : 'plate', slices, place, ...label));
    };
    const box = (x: number, y: number, w: number, h: number, radius: number, fill: string): Node => [
        'div',
        {
            ...at(x, y, w, h),
            borderRadius: px(radius),
            [fill.startsWith('linear') ? 'background' : 'backgroundColor']: fill,
        },
    ];
    // Groove, fill and highlight must be added in this order. With w = 352 and share = 0.625 the
    // fill is 344 × 0.625 = 215 px long; the highlight is 195 px and stops 10 px short of both
    // ends. A fill of 20 px or less would leave the highlight no width.
    const bar = (x: number, y: number, w: number, h: number, share: number, fill: string, groove: string) => {
        const long = (w - 8) * share;
        add(box(x, y, w, h, h / 2, groove));
        add(box(x + 4, y + 4, long, h - 8, h / 2 - 4, fill));
        add(box(x + 14, y + 8, long - 20, (h - 8) * 0.26, 4, '#ffffff73'));
    };
    const block = [40, 40, 48, 40];

    // The coin added next reaches to x = 130 and hides 68 px of this plate; the padding of 78 px
    // starts the text 10 px after it.
    const money = plate(62, 32, 276, 80, '3280', 46, 78);
    const coin = add(icon('coin', 116, 14, 13));
    plate(400, 32, 214, 80, '+126.5', 42, 62, '#6ac950');
    add(icon('trend', 94, 356, 24));
    plate(690, 32, 188, 80, '14/16', 40, 64);
    add(icon('student', 116, 632, 12));
    add(icon('secret', 112, 896, 16));
    plate(78, 152, 432, 132);
    add(icon('lesson', 156, 8, 138));
    const clock = add(text('09:42', 50, '#ffffff', at(180, 166)));
    add(text('语文课', 38, '#ffe38a', at(352, 174)));
    bar(180, 236, 301, 30, 0.62, 'linear-gradient(180deg,#ffe06a,#ffb223)', '#0f2e2a');
    plate(24, 308, 346, 80, '情绪', 34, 30);
    bar(146, 333, 168, 30, 0.86, '#50b842', '#0f2e2a');
    add(icon('happy', 96, 274, 299));
    plate(752, 174, 258, 80, '希望小学', 38, 68);
    add(icon('level', 146, 674, 142));
    add(face('btn_yellow', block, at(868, 569, 136, 142)));
    add(icon('principal', 142, 865, 541));
    add(icon('bang', 58, 954, 538));
    plate(862, 668, 148, 50, '00:42', 30, 28);
    add(face('btn_yellow', block, at(868, 752, 136, 142)));
    add(icon('coin', 112, 880, 742));
    add(stroked('×2', 50, '#ffffff', 6, '#a85c06', { ...at(868, 822, 136), textAlign: 'center' }));
    add(icon('video', 58, 954, 732));
    add(face('paper', [52, 52, 60, 52], at(76, 1450, 478, 140)));
    add(icon('task', 148, 6, 1438));
    add(text('招揽8个学生', 38, '#5c3a21', at(166, 1466)));
    add(text('5/8', 36, '#b35412', at(448, 1468)));
    bar(166, 1526, 352, 32, 0.625, 'linear-gradient(180deg,#a5e86f,#4fbb45)', '#ecd9b4');
    add(icon('bang', 66, 516, 1420));
    add(icon('flyer', 156, 852, 1436));
    add(
        face(
            'tag_red',
            [27, 27, 33, 27],
            { ...at(944, 1422, 70, 62), justifyContent: 'center', paddingTop: '7px' },
            text('16', 32, '#ffffff'),
        ),
    );

    // Six buttons of 154 px take 924 of the 984 px, which leaves five gaps of 12 px.
    const row = add(['div', { ...at(20, 1695, 984, 170), justifyContent: 'space-between' }]);
    const buttons =
        'school 设施 blue,teacher 员工 red,appoint 任命 green,books 图书馆 purple,cards 卡牌 yellow,chart 数据 teal'
            .split(',')
            .map((line) => {
                const [picture, label, color] = line.split(' ');
                // The icon of 142 px is centred by its x of 6 and, starting at -68, ends at 74 px,
                // above the label at 88 px.
                const look = { width: '154px', height: '170px', justifyContent: 'center', paddingTop: '88px' };
                return add(
                    face(
                        `btn_${color}`,
                        block,
                        look,
                        icon(picture, 142, 6, -68),
                        stroked(label, label.length > 2 ? 37 : 40, '#ffffff', 5, inks[color]),
                    ),
                    row,
                );
            });
    // Sits on the upper right corner of the second button, which spans x = 186 to 340, and so has
    // to come after the row.
    add(icon('bang', 58, 300, 1677));
    add(icon('coin', 78, 58, 806));
    const gain = add(stroked('+10', 54, '#ffe06a', 7, '#8a4a10', at(134, 814)));
    add(icon('coin', 92, 786, 1050));
    add(stroked('+20', 66, '#ffe06a', 8, '#8a4a10', at(876, 1058)));
    // `money` is the text inside its plate, not the plate, so that plate needs a content that is
    // not empty.
    return { money: money.firstChild!, clock, coin, gain, buttons };
}
