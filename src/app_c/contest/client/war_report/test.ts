/** A line of the battle log, split into parts. `color` holds the colour of each part. */
export interface Line {
    text: string[];
    color: string[];
}

const plain = '#FFFFFF';
const own = '#98a4ff';
const other = '#dd362a';
const skill = '#5bb0ff';

const attack = (teacher: string, opponent: string): Line => ({
    text: ['我方', teacher, '攻击了对方', opponent, '，', opponent, '信心值', '-200'],
    color: [plain, own, plain, other, plain, other, plain, other],
});

const defence = (opponent: string, teacher: string): Line => ({
    text: [
        ...[`对方${opponent}`, '使用了', '【打脸】', '技能，我方', teacher, '信心值', '-30'],
        ...[`${teacher}陷入了`, '【沉默】', '不可使用技能连续四个回合'],
    ],
    color: [other, plain, skill, plain, own, plain, other, own, skill, plain],
});

const teachers = ['林诗诗', '方正', '冯小圆'];
const opponents = ['罗卜', '朱豆豆', '蔡花花'];
const ROUNDS = 10;

/** Sample log of a battle. */
export const process = {
    data: Array.from({ length: ROUNDS }, (_, i) => {
        const [teacher, opponent] = [teachers[i % 3], opponents[(i + Math.floor(i / 3)) % 3]];
        return [attack(teacher, opponent), defence(opponent, teacher)];
    }).flat(),
};
