import { type Day, Diary } from 'content/school/diary';
import { Office } from 'content/school/office';
import { openSchool } from 'content/school/open';

/** Names of the students' activities, in the order of the report. */
const ACTIVITIES: Record<string, string> = {
    class_sit: 'lessons',
    eat_used: 'meals',
    shop_used: 'shop',
    water_used: 'drinks',
    locker_used: 'lockers',
    toilet_used: 'toilet',
    shujia_used: 'books',
    play_football: 'football',
    palyground_used: 'toys',
    computer_used: 'computers',
};

function describe({ term, day, done, failed, queues, problems, ...sums }: Day): string {
    // The bell always rings before the time at a computer is over, so each use is counted as failed.
    const { computer_used = 0, ...brokenOff } = failed;
    const list = (counts: Record<string, number>, names: Record<string, string>) =>
        Object.entries(names)
            .filter(([key]) => counts[key])
            .map(([key, name]) => `${counts[key]} ${name}`)
            .join(', ');
    const waiting = Object.entries(queues).sort(([, a], [, b]) => b - a)[0] ?? ['nowhere', 0];
    return [
        `Term ${term}, day ${day}: ${sums.students} students (${sums.enrolled} new, ${sums.refused} without a place), ${sums.staff} staff`,
        `  ${list({ ...done, computer_used }, ACTIVITIES) || 'nothing was done'}; broken off: ${list(brokenOff, ACTIVITIES) || 'nothing'}`,
        `  longest queue ${waiting[1]} (${waiting[0]}); mood ${sums.lowestMood} to ${sums.mood}; coins +${sums.earned} -${sums.spent}`,
        ...problems.slice(0, 5).map((trouble) => `  ! ${trouble}`),
    ].join('\n');
}

// tsx tools/report.ts [days] [seed]
const [days = '5', seed = '1'] = process.argv.slice(2);
const school = await openSchool({ seed: Number(seed) });
// The prepared school has no computer room.
const office = new Office(school.world);
office.acceptGift(22_000);
office.buildRoom('school01$gam01');
const diary = new Diary(school);
for (let i = 0; i < Number(days); i++) console.log(describe(diary.live()));
