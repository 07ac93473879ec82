import { type Balance, Principal, players } from 'content/school/players';

/** What the school's numbers were made for: [day, income after wages, built %, rooms, level]. */
const promised: Record<string, [day: number, income: number, built: number][]> = {
    careless: [
        [10, 1500, 11],
        [20, 2400, 20],
        [30, 4700, 31],
        [40, 6000, 39],
        [50, 7800, 48],
        [60, 10000, 56],
    ],
    sensible: [
        [2, 1700, 6],
        [3, 2400, 8],
        [4, 2400, 9],
        [5, 2700, 10],
        [6, 2500, 11],
        [8, 3500, 15],
        [10, 4400, 19],
        [15, 5600, 28],
        [20, 8000, 37],
        [30, 13100, 52],
        [40, 17100, 67],
        [50, 22700, 80],
        [60, 28100, 90],
    ],
    clever: [
        [10, 5500, 21],
        [20, 11300, 42],
        [30, 19000, 60],
        [40, 25000, 78],
        [50, 32000, 90],
        [60, 35000, 97],
    ],
};

const row = (cells: (string | number)[]) => cells.map((cell) => String(cell).padStart(9)).join('');

// tsx tools/balance.ts [days] [player]
const [days = '60', only] = process.argv.slice(2);
for (const name of Object.keys(players).filter((name) => !only || name === only)) {
    const principal = await Principal.begin(players[name]!);
    const diary: Balance[] = [];
    for (let i = 0; i < Number(days); i++) diary.push(principal.live());
    console.log(`\n${name}`);
    console.log(
        row([
            'day',
            'income',
            'promised',
            'built',
            'promised',
            'hour',
            'wages',
            'purse',
            'rooms',
            'level',
            'teachers',
            'cooks',
            'pupils',
        ]),
    );
    for (const [day, income, built] of promised[name]!) {
        // A single day says little: three are taken together.
        const near = diary.slice(Math.max(0, day - 2), day + 1);
        const today = diary[day - 1];
        if (!today) break;
        const mean = Math.round(near.reduce((sum, one) => sum + one.income, 0) / near.length);
        const { hourly, wages, purse, rooms, level, teachers, cooks, pupils, from } = today;
        console.log(
            row([
                day,
                mean,
                income,
                `${today.built}%`,
                `${built}%`,
                hourly,
                wages,
                purse,
                rooms,
                level,
                teachers,
                cooks,
                pupils,
            ]),
            JSON.stringify(from),
        );
    }
}
