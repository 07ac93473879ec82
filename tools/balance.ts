import { type Balance, Principal, players, type TaskTime } from 'content/school/players';

/** Figures for which the school's prices and wages were balanced, by kind of player. `built` is in percent. */
const TARGETS: Record<string, [day: number, income: number, built: number][]> = {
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

/** Returns the simulated figures and the target figures of each day that has targets. */
function compare(name: string, diary: Balance[]) {
    return TARGETS[name]!.filter(([day]) => day <= diary.length).map(([day, targetIncome, targetBuilt]) => {
        const { choice, from, ...today } = diary[day - 1]!;
        // Averages the day and its neighbours, since a single day varies too much.
        const near = diary.slice(Math.max(0, day - 2), day + 1);
        const income = Math.round(near.reduce((sum, one) => sum + one.income, 0) / near.length);
        return { day, ...today, income, targetIncome, targetBuilt, choice: choice.join(' + ') };
    });
}

const showTask = ({ name, begin, end }: TaskTime) => ({
    name,
    begin: begin.toFixed(1),
    end: end?.toFixed(1),
    days: end && (end - begin).toFixed(1),
});

// tsx tools/balance.ts [days] [player]
const [days = '60', only] = process.argv.slice(2);
for (const [name, player] of Object.entries(players).filter(([name]) => !only || name === only)) {
    const principal = await Principal.begin(player);
    const diary = Array.from({ length: Number(days) }, () => principal.live());
    console.log(name);
    console.table(compare(name, diary));
    console.table(principal.tasks.map(showTask));
}
