import { emoji } from './emoji';
import { lettering } from './lettering';
import { palette } from './palette';
import { drawing, type Picture } from './picture';
import { box, gradient, group, letters, prefixIds } from './svg';

export const titles: Record<string, Picture> = {
    ad_title: lettering('限时奖励', 92),
    bytj_title: lettering('毕业典礼', 92),
};

type Hint = [picture: string, title: string, text: string];

const inSquare = (drawn: string, size: number) => group({ transform: `scale(${size / 256})` }, drawn);

/** A page of the school's secret book: three hints below each other. */
const page = (title: string, hints: Hint[]) =>
    drawing(
        900,
        1240,
        gradient('paper', palette.paper, palette['paper-end']) + box(0, 0, 900, 1240, 'url(#paper)', 40),
        letters(title, 450, 138, 60, palette.amount),
        ...hints.map(([picture, head, text], i) =>
            group(
                { transform: `translate(50 ${186 + i * 345})` },
                box(0, 0, 800, 315, palette.rim, 40, { stroke: palette.groove, 'stroke-width': 6 }),
                group({ transform: 'translate(32 42)' }, prefixIds(inSquare(picture, 230), i)),
                group(
                    { transform: 'translate(530 0)' },
                    letters(head, 0, 130, 46, palette.ink),
                    letters(text, 0, 210, 32, palette.text),
                ),
            ),
        ),
    );

/** Pages of the secret book. */
export const guidePages: Record<string, Picture> = {
    bg_miji1: page('一学期四天，第一学期两天', [
        [emoji('backpack'), '第一天 开学', '多发传单，招来新同学'],
        [emoji('memo'), '第二天 期中考试', '放学时看成绩单，领奖金'],
        [emoji('trophy'), '第四天 期末考试', '考完大家就毕业，离开学校'],
    ]),
    bg_miji2: page('学校要更好', [
        [emoji('grinning-face-with-smiling-eyes'), '让大家开心', '心情好，逃课、受伤都会少'],
        [emoji('bento-box'), '少排队', '食堂和厕所要够用'],
        [emoji('graduation-cap'), '送他们毕业', '成绩越好，奖金越高'],
    ]),
};
