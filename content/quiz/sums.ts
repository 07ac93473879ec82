import type { Question } from './facts';

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);

/** Returns a plausible wrong answer. */
const wrongAnswer = (right: number, i: number) =>
    Math.max(0, right + [1, -1, 2, 10, -2][i % 5]!) + (right === 0 ? 1 : 0);

const ask = (question: string, right: number, i: number, unit = ''): Question => {
    const wrong = wrongAnswer(right, i);
    return [question, `${right}${unit}`, `${wrong === right ? right + 1 : wrong}${unit}`];
};

const adding = [
    ...range(0, 35).map((i) => [3 + (i % 9), 2 + ((i * 5) % 8)] as const),
    ...range(0, 43).map((i) => [12 + ((i * 7) % 45), 11 + ((i * 13) % 38)] as const),
].map(([a, b], i) => ask(`${a} + ${b} = ？`, a + b, i));

const takingAway = range(0, 59).map((i) => {
    const rest = 3 + ((i * 7) % 42);
    const less = 4 + ((i * 11) % 29);
    return ask(`${rest + less} - ${less} = ？`, rest, i);
});

const pairs = range(2, 9).flatMap((a) => range(a, 9).map((b) => [a, b] as const));
const multiplying = pairs.map(([a, b], i) => ask(`${a} × ${b} = ？`, a * b, i));
const dividing = pairs.map(([a, b], i) => ask(`${a * b} ÷ ${a} = ？`, b, i));

const counting = [
    ...range(2, 10).map((step) => [step, step] as const),
    ...range(2, 9).map((step) => [1, step] as const),
].map(([first, step], i) => {
    const shown = range(0, 3).map((n) => first + n * step);
    return ask(`${shown.join('、')}，下一个是？`, first + 4 * step, i);
});

const wordProblemKinds: [
    question: (a: number, b: number) => string,
    answer: (a: number, b: number) => number,
    unit: string,
][] = [
    [(a, b) => `小明有 ${a + b} 颗糖，分给妹妹 ${b} 颗，还剩？`, (a) => a, ' 颗'],
    [(a, b) => `教室里有 ${a} 个女生、${b} 个男生，一共？`, (a, b) => a + b, ' 人'],
    [(a, b) => `树上有 ${a + b} 只鸟，飞走 ${b} 只，还有？`, (a) => a, ' 只'],
    [(a, b) => `一支铅笔 ${b} 元，买 ${a} 支要？`, (a, b) => a * b, ' 元'],
    [(a, b) => `${a * b} 个包子平均分给 ${b} 人，每人？`, (a) => a, ' 个'],
    [(a, b) => `图书角有 ${a} 本书，又买来 ${b} 本，现在有？`, (a, b) => a + b, ' 本'],
    [(a, b) => `一排坐 ${b} 人，${a} 排坐？`, (a, b) => a * b, ' 人'],
    [(a, b) => `胖大勺煮了 ${a + b} 个鸡蛋，吃掉 ${b} 个，还剩？`, (a) => a, ' 个'],
    [(a, b) => `小红今年 ${a} 岁，${b} 年后是？`, (a, b) => a + b, ' 岁'],
    [(a, b) => `跳绳先跳 ${a} 下，又跳 ${b} 下，一共？`, (a, b) => a + b, ' 下'],
    [(a, b) => `带了 ${a + b} 元，买橡皮花 ${b} 元，还有？`, (a) => a, ' 元'],
    [(a, b) => `${b} 辆小车，每辆 4 个轮子，再加 ${a} 个轮子，共？`, (a, b) => a + 4 * b, ' 个'],
];
const wordProblems = wordProblemKinds.flatMap(([text, answer, unit], story) =>
    range(0, 14).map((i) => {
        const [a, b] = [2 + ((i * 5 + story) % 8), 2 + ((i * 3 + story) % 7)];
        return ask(text(a, b), answer(a, b), i + story, unit);
    }),
);

const clock = range(0, 19).map((i): Question => {
    const [hour, minutes] = [7 + (i % 10), 10 + 5 * (i % 8)];
    return [`${hour}:00 过了 ${minutes} 分钟，是几点几分？`, `${hour}:${minutes}`, `${hour + 1}:${minutes}`];
});

const unique = (list: Question[]) => [...new Map(list.map((question) => [question[0], question])).values()];

/** All arithmetic questions, without duplicates. */
export const sums: Question[] = unique([
    ...adding,
    ...takingAway,
    ...multiplying,
    ...dividing,
    ...counting,
    ...clock,
    ...wordProblems,
]);
