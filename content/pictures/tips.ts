import { atlasIcons } from 'content/icons';
import { emoji } from './emoji';
import { palette } from './palette';
import { drawing, type Picture } from './picture';
import { series } from './series';
import { box, group, line, prefixIds } from './svg';

/** Emoji for the icons in speech bubbles. */
const signs: Partial<Record<(typeof atlasIcons)[number], string>> = {
    activity: 'soccer-ball',
    angry: 'pouting-face',
    conditioner: 'snowflake',
    cou_injured: 'adhesive-bandage',
    dangang: 'person-running-light',
    dinner: 'steaming-bowl',
    dinnerchaire: 'chair',
    double: 'confetti-ball',
    doze_off: 'sleeping-face',
    drinks: 'cup-with-straw',
    find_item1: 'red-envelope',
    find_item2: 'lollipop',
    find_item3: 'page-facing-up',
    find_item4: 'mobile-phone',
    find_item5: 'puzzle-piece',
    find_item6: 'video-game',
    go_fight: 'trophy',
    guizi: 'file-cabinet',
    hamburger: 'hamburger',
    happy: 'grinning-face-with-smiling-eyes',
    play_truant: 'running-shoe',
    puppy_love: 'red-heart',
    qiuchang: 'kick-scooter',
    qiumen: 'goal-net',
    recruit: 'clipboard',
    shangke: 'open-book',
    shop: 'shopping-bags',
    terrified: 'fearful-face',
    tv: 'television',
    yinshuiji: 'potable-water',
    zhuoyi: 'chair',
    ques_answer: 'red-question-mark',
};

const CELL = 128;
const ROW = 8;

const FRAME =
    'M26 46V36Q26 26 36 26H46M82 26H92Q102 26 102 36V46M102 82V92Q102 102 92 102H82M46 102H36Q26 102 26 92V82';

function drawCell(name: (typeof atlasIcons)[number]): string {
    const sign = signs[name];
    if (sign) return group({ transform: 'translate(14 14) scale(.39)' }, emoji(sign));
    if (name === 'dianji_kuang') return line(FRAME, '#FF9D84', 10);
    // "book_10207" shows the library's image "book_207".
    const book: Picture | undefined = series.library[`book_${Number(name.slice('book_10'.length))}`];
    if (!book) throw new Error(`the icon atlas has no drawing for "${name}"; add one to "signs"`);
    return group({ transform: `translate(4 4) scale(${120 / book.width})` }, book.svg);
}

/** The icon atlas, eight icons a row. Its background is white like the bubbles. */
export const tips = drawing(
    CELL * ROW,
    CELL * ROW,
    box(0, 0, CELL * ROW, CELL * ROW, palette.rim),
    ...atlasIcons.map((name, i) =>
        group(
            { transform: `translate(${(i % ROW) * CELL} ${Math.floor(i / ROW) * CELL})` },
            prefixIds(drawCell(name), i),
        ),
    ),
);
