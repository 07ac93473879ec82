import { emoji } from './emoji';
import { lettering } from './lettering';
import { blocks, palette } from './palette';
import { type Look, portrait, students } from './people';
import { drawing, type Picture, sticker } from './picture';
import { box, disc, gradient, group, letters, line, prefixIds } from './svg';

// Images for the internet café's game.

const guests: Record<string, Look> = {
    1001: { hair: 'spiky', color: 'brown', mood: 'glad', dress: '#FFBD2B' },
    1002: { hair: 'thin', color: 'brown', extra: 'sunglasses', mood: 'cross', dress: '#2A2530' },
    1003: { hair: 'fringe', behind: 'long', color: 'ginger', mood: 'glad', dress: '#F26649' },
    1004: { hair: 'parted', color: 'black', extra: 'glasses', dress: '#4FBB45' },
    1005: { hair: 'parted', behind: 'bob', color: 'brown', mood: 'sad', dress: '#9474DC' },
    1006: { ...students[1], mood: 'sad' },
    1007: { ...students[6], mood: 'sad' },
};

/** Draws an emoji centred at (x, y). Its ids are prefixed, so that one drawing can contain several emoji. */
const placed = (source: string, x: number, y: number, size: number, turn = 0) =>
    prefixIds(
        group(
            { transform: `translate(${x} ${y}) rotate(${turn}) scale(${size / 256}) translate(-128 -128)` },
            emoji(source),
        ),
        `${x}-${y}`,
    );

const pointer = [
    line('M52 216L196 60', '#8A5526', 26) + line('M50 210L192 56', '#D99A55', 18),
    disc(200, 52, 24, '#BD3D29') + disc(200, 48, 22, '#F26649') + disc(193, 41, 7, '#FFF', { 'fill-opacity': 0.7 }),
    line('M52 212L88 173', '#5C3A21', 30),
].join('');
const chairs =
    placed('chair', 78, 166, 150, -8) + placed('chair', 182, 170, 150, 10) + placed('chair', 130, 84, 150, 172);
const leftover = emoji('steaming-bowl') + placed('microbe', 196, 78, 104, 12);

const finds: Record<string, string> = {
    1008: emoji('bread'),
    1009: emoji('bento-box'),
    1010: pointer,
    1011: emoji('straight-ruler'),
    1012: emoji('mouse-trap'),
    1013: chairs,
    1014: emoji('microbe'),
    1015: leftover,
    1016: emoji('hole'),
    1017: emoji('skateboard'),
    1018: emoji('cyclone'),
    1019: emoji('glasses'),
};

/** Background of an open card. `frame` is drawn on its edge, and `mask` behind the card's name. */
const front = drawing(224, 282, gradient('paper', '#FFFBEA', '#FFE9A8') + box(6, 6, 212, 264, 'url(#paper)', 28));
const frame = () => {
    const [top, end] = blocks.yellow;
    return drawing(
        224,
        282,
        gradient('edge', top, end) +
            box(2.5, 2.5, 219, 271, 'none', 30, { stroke: palette.rim, 'stroke-width': 5 }) +
            box(9.5, 9.5, 205, 257, 'none', 23, { stroke: 'url(#edge)', 'stroke-width': 9 }),
    );
};
const mask = drawing(192, 62, box(0, 0, 192, 62, palette.ink, 18));

/** Back of a card: a screen with a question mark. */
const back = () => {
    const [top, end, lip] = blocks.purple;
    return drawing(
        224,
        282,
        gradient('a', top, end) + gradient('b', '#5A4A94', '#3B2F6B'),
        box(0, 6, 224, 276, palette.ink, 32, { 'fill-opacity': 0.38 }),
        box(0, 0, 224, 276, palette.rim, 32),
        box(5, 5, 214, 266, 'url(#a)', 27),
        box(17, 17, 190, 242, 'none', 18, { stroke: '#FFF', 'stroke-opacity': 0.35, 'stroke-width': 4 }),
        box(38, 70, 148, 112, lip, 20) + box(38, 62, 148, 112, palette.rim, 20) + box(48, 72, 128, 92, 'url(#b)', 12),
        line('M112 176v20M80 200h64', palette.rim, 14),
        letters('?', 112, 148, 84, '#FFE06A', ['#3B2F6B', 10]),
        group({ 'fill-opacity': 0.5 }, box(58, 80, 44, 8, '#FFF', 4)),
    );
};

const named = <T>(entries: Record<string, T>, draw: (value: T) => Picture) =>
    Object.fromEntries(Object.entries(entries).map(([id, value]) => [`wangbayouxi_card_${id}`, draw(value)]));

export const cafe: Record<string, Picture> = {
    ...named(guests, (look) => portrait(look, 184)),
    ...named(finds, (drawn) => sticker(drawn, { size: 164, rim: 9, pad: 14 })),
    card_bg_wenhao: back(),
    card_bg_huang: front,
    card_bg_wangba: frame(),
    card_mask_1: mask,
    wangbayouxi_title: lettering('网吧捉迷藏', 88),
    wangbayouxi_icon_jiaobian: sticker(pointer, { size: 96 }),
    wangbayouxi_icon_chizi: sticker(emoji('straight-ruler'), { size: 96 }),
};
