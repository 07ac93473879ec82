import { emoji } from './emoji';
import { type BlockColor, blocks } from './palette';
import { drawing, type Picture, sticker } from './picture';
import { disc, gradient, group } from './svg';

/** Levels of the competition, from beginners to the whole country. */
const levels: Record<string, [sign: string, color: BlockColor]> = {
    xinshou: ['seedling', 'teal'],
    xiaoji: ['school', 'green'],
    quji: ['houses', 'blue'],
    shiji: ['cityscape', 'purple'],
    shengji: ['snow-capped-mountain', 'yellow'],
    quanguo: ['crown', 'red'],
};

const medal = ([sign, color]: [string, BlockColor]) => {
    const [top, end, lip] = blocks[color];
    const ground = gradient('a', top, end) + disc(128, 138, 116, lip) + disc(128, 126, 116, 'url(#a)');
    const mark = group({ transform: 'translate(52 48) scale(.6)' }, emoji(sign));
    return sticker(ground + mark, { rim: 8, pad: 12 });
};

/** Medals of the competition's levels, and a shadow for the teachers' pages. */
export const contest: Record<string, Picture> = {
    ...Object.fromEntries(Object.entries(levels).map(([name, look]) => [`jinsai_icon_${name}`, medal(look)])),
    /** Shadow under a standing character. */
    mod_cashier_shadow: drawing(
        300,
        76,
        '<ellipse cx="150" cy="38" rx="150" ry="38" fill="#5C3A21" fill-opacity=".16"/>',
        '<ellipse cx="150" cy="38" rx="118" ry="27" fill="#5C3A21" fill-opacity=".2"/>',
    ),
};
