import { expect, test } from 'vitest';
import { type Balance, type Player, Principal, players } from './players';

async function live(player: Player, length: number) {
    const principal = await Principal.begin(player);
    const days = Array.from({ length }, () => principal.live());
    return { days, tasks: principal.tasks };
}

/** Mean daily income by term: the first term has two days, the others four. */
const byTerm = (days: Balance[]) =>
    Array.from({ length: Math.floor((days.length + 2) / 4) }, (_, i) => {
        const term = days.slice(Math.max(0, 4 * i - 2), 4 * i + 2);
        return term.reduce((sum, { income }) => sum + income, 0) / term.length;
    });

test('a sensible player earns more each term, always has something to buy, and is stuck at no early task', async () => {
    const { days, tasks } = await live(players.sensible!, 26);
    const terms = byTerm(days);
    const promised = { 2: [1700, 3600], 4: [3000, 6200], 6: [5500, 13_000] };
    // Tolerance of 10%: it is random which task, flyer or celebration falls on which day.
    for (const [term, [least, most]] of Object.entries(promised)) {
        expect(terms[Number(term) - 1]).toBeGreaterThan(0.9 * least!);
        expect(terms[Number(term) - 1]).toBeLessThan(1.1 * most!);
    }
    for (const [i, income] of terms.slice(2).entries()) expect(income).toBeLessThan(2.5 * terms[i + 1]!);
    const stalls = days.flatMap(({ choice: [now, soon] }, i) => (i > 1 && (now < 2 || soon < 1) ? [i + 1] : []));
    expect(stalls).toEqual([]);
    const early = tasks.filter(({ begin }) => begin < 11);
    expect(early.length).toBeGreaterThan(15);
    expect(early.filter(({ begin, end = days.length + 1 }) => end - begin > 2)).toEqual([]);
}, 180_000);

test('a player who solves no tasks, ignores the task list and buys at random still makes progress', async () => {
    const blind = { answers: 0, wishes: 0, pause: 60, care: 1, patience: 0, reads: false };
    const { days } = await live(blind, 25);
    expect(Math.min(...days.slice(1).map(({ income }) => income))).toBeGreaterThan(500);
    expect(days.at(-1)!.rooms).toBeGreaterThan(days[1]!.rooms);
    const staff = days.map(({ teachers, cooks }) => teachers + cooks);
    expect(staff).toEqual([...staff].sort((a, b) => a - b));
}, 180_000);
