import { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { rows } from './rows';

type Book = [title: string, joy: string, subject: string, price: number];

/**
 * Books by shelf, the cheapest first. The very first book is free, since the library's guide has the player collect it.
 */
export const shelves: Book[][] = [
    [
        ['小狐狸借月亮', '睡前多笑一次', '语文', 0],
        ['蚂蚁数到一百', '数数不再跳过十七', '数学', 50],
        ['汤圆旅行记', '看完肚子会咕咕叫', '语文', 80],
        ['影子会跳舞', '放学路上多一个朋友', '语文', 100],
        ['三角形的家', '看见屋顶会点头', '数学', 150],
        ['谁偷了橡皮？', '再也不敢咬橡皮', '语文', 200],
    ],
    [
        ['海盗不洗脚', '洗脚时会唱歌', '语文', 150],
        ['零的眼泪', '对零特别有礼貌', '数学', 200],
        ['恐高的巫婆', '值日抢着扫地', '语文', 250],
        ['大象的加减法', '用鼻子也能算对', '数学', 300],
        ['云朵面包店', '天上一片一片都想吃', '语文', 400],
        ['恐龙在家吗？', '敲门更有礼貌', '语文', 500],
    ],
    [
        ['狐狸大侦探', '吃饭时会看脚印', '语文', 400],
        ['鹅老师来了', '上课坐得更直', '语文', 500],
        ['乘法树', '背口诀像唱歌', '数学', 600],
        ['打喷嚏的火山', '打喷嚏会捂嘴', '语文', 800],
        ['迷宫里的九', '找路不慌张', '数学', 1000],
        ['月亮上的厕所', '知道宇航员的秘密', '语文', 1200],
    ],
    [
        ['给风写一封信', '说话变得温柔', '语文', 1500],
        ['地图外的岛', '书包里多了指南针', '语文', 2000],
        ['不听话的分数', '分蛋糕人人满意', '数学', 2500],
        ['深海邮递员', '憋气多三秒', '语文', 3000],
    ],
    [
        ['唐诗动物园', '看见鹅会念诗', '语文', 4000],
        ['猫的几何学', '知道猫为什么是圆的', '数学', 5000],
        ['机器人的情书', '说谢谢不脸红', '语文', 6000],
        ['时间图书馆', '再也不迟到', '语文', 8000],
    ],
    [
        ['银河修理工', '拆开的闹钟能装回去', '数学', 10000],
        ['会写字的龙', '字写得像小龙', '语文', 15000],
        ['一百个傻问题', '敢举手了', '数学', 20000],
        ['最长的晚安', '一觉睡到天亮', '语文', 30000],
    ],
];

const firstId = 10_201;

const books = rows(
    library_booksCfg,
    shelves
        .flatMap((shelf, i) => shelf.map((book) => ({ book, shelf_level: i + 1 })))
        .map(({ book: [name, skill, discipline, collect_price], shelf_level }, i) => {
            const id = firstId + i;
            return { id, name, skill, discipline, collect_price, shelf_level, icon: `book_${id % 10_000}` };
        }),
    {
        student_skill: 0,
        open_way: [1],
        semester_number: 0,
        competition_level: '',
        borrow_price: 0,
        return_price: 0,
        conversion_price: 0,
    },
);

export const bookTables = [books];
