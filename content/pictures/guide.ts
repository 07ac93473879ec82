import { emoji } from './emoji';
import { lettering } from './lettering';
import { palette } from './palette';
import { portrait, pupils } from './people';
import { drawing, type Picture } from './picture';
import { apart, box, fade, group, letters } from './svg';

export const titles: Record<string, Picture> = {
    ad_title: lettering('限时奖励', 92),
    bytj_title: lettering('毕业典礼', 92),
};

type Hint = [picture: string, title: string, text: string];

const inSquare = (drawn: string, size: number) => group({ transform: `scale(${size / 256})` }, drawn);
const face = (look: Parameters<typeof portrait>[0]) => portrait(look, 256).svg;

/** A page of the school's secret book: three hints below each other. */
const page = (title: string, hints: Hint[]) =>
    drawing(
        900,
        1240,
        fade('paper', palette.paper, palette['paper-end']) + box(0, 0, 900, 1240, 'url(#paper)', 40),
        letters(title, 450, 138, 60, palette.amount),
        ...hints.map(([picture, head, text], i) =>
            group(
                { transform: `translate(50 ${186 + i * 345})` },
                box(0, 0, 800, 315, palette.rim, 40, { stroke: palette.groove, 'stroke-width': 6 }),
                group({ transform: 'translate(32 42)' }, apart(inSquare(picture, 230), i)),
                group(
                    { transform: 'translate(530 0)' },
                    letters(head, 0, 130, 46, palette.ink),
                    letters(text, 0, 210, 32, palette.text),
                ),
            ),
        ),
    );

/** Chapters of the secret book. */
export const guidePages: Record<string, Picture> = {
    bg_miji1: page('开学三件事', [
        [
            face({ hair: 'fringe', behind: 'long', color: 'black', dress: '#F26649' }),
            '请一位老师',
            '没有班主任，教室开不了课',
        ],
        [
            face({ hair: 'short', color: 'grey', extra: 'glasses', dress: '#35B3A2' }),
            '请一位财务',
            '没有财务，学生报不了名',
        ],
        [face({ ...pupils[3], mood: 'glad' }), '招来学生', '学生越多，学校越热闹'],
    ]),
    bg_miji2: page('学校要更好', [
        [emoji('grinning-face-with-smiling-eyes'), '让大家开心', '心情好，学得快，收入也多'],
        [emoji('bento-box'), '吃好睡好', '食堂和厕所要够用'],
        [emoji('graduation-cap'), '送他们毕业', '成绩越好，奖金越高'],
    ]),
};
