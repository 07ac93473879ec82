import { emoji } from './emoji';
import { type Picture, type StickerLook, sticker } from './picture';

const moods: StickerLook = { rim: 8, pad: 12 };

const sources: Record<string, [source: string, look?: StickerLook]> = {
    school: ['school'],
    books: ['books'],
    gift: ['wrapped-gift'],
    bell: ['bell'],
    alarm: ['alarm-clock'],
    megaphone: ['megaphone'],
    trophy: ['trophy'],
    cap: ['graduation-cap'],
    abacus: ['abacus'],
    ruler: ['triangular-ruler'],
    pencil: ['pencil'],
    meal: ['bento-box'],
    moon: ['crescent-moon'],
    sun: ['sun'],
    calendar: ['calendar'],
    memo: ['memo'],
    news: ['newspaper'],
    medal: ['sports-medal'],
    fire: ['fire'],
    glasses: ['sunglasses'],
    confetti: ['party-popper'],
    happy: ['grinning-face-with-smiling-eyes', moods],
    calm: ['anxious-face-with-sweat', moods],
    angry: ['pouting-face', moods],
    heart: ['red-heart'],
    flag: ['triangular-flag'],
    hammer: ['hammer-and-wrench'],
    thumb: ['thumbs-up-light'],
    fist: ['oncoming-fist-light'],
};

export const icons: Record<string, Picture> = Object.fromEntries(
    Object.entries(sources).map(([name, [source, look]]) => [name, sticker(emoji(source), look)]),
);
