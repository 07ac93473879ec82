import { chime, glockenspiel, kalimba, marimba } from './instruments';
import { add, glide, inRoom, noise, RATE, silence, struck, type Wave } from './kit';

type Part = [at: number, sound: Wave, gain?: number];

const together = (seconds: number, ...parts: Part[]): Wave => {
    const whole = silence(seconds);
    for (const [at, sound, gain] of parts) add(whole, sound, at, gain);
    return whole;
};

type Instrument = (note: string, seconds: number) => Wave;

/** Notes that begin `step` seconds apart, each a little louder than the one before. */
const run = (voice: Instrument, notes: string, step: number, ring = 0.8, from = 0): Part[] =>
    notes.split(' ').map((note, i, all) => [from + i * step, voice(note, ring), 0.7 + (0.3 * i) / all.length]);

const wood = (frequency: number) =>
    struck(frequency, 0.16, [
        [1, 1, 0.03],
        [2.6, 0.5, 0.015],
        [4.3, 0.2, 0.008],
    ]);
const hammer = (frequency: number) => add(wood(frequency), noise(0.03, 800, 5000, 0.008), 0, 0.5);
const saw = () => noise(0.26, 900, 3200, 0.12);
const coin = (frequency: number) =>
    struck(frequency, 0.5, [
        [1, 0.6, 0.16],
        [1.5, 0.5, 0.1],
        [2.83, 0.25, 0.05],
    ]);
const clap = () => noise(0.09, 700, 3600, 0.02);

function birds(): Part[] {
    const call = (from: number, to: number) => glide(from, to, 0.07, (share) => Math.sin(Math.PI * share));
    return [
        [0.05, call(2900, 3700), 0.16],
        [0.16, call(3500, 2900), 0.16],
        [0.9, call(3200, 4100), 0.12],
        [1.0, call(3200, 4100), 0.12],
    ];
}

/** A whistle with a ball inside, which makes the volume tremble. */
function whistle(): Wave {
    const wave = glide(2250, 2300, 0.55, (share) => Math.min(1, 8 * share, 6 * (1 - share)));
    return wave.map((value, i) => value * (0.7 + 0.3 * Math.sin((2 * Math.PI * 34 * i) / RATE)));
}

/** Short sounds, by the names of their files. */
export const effects: Record<string, () => Wave> = {
    bubble: () => together(0.14, [0, glide(380, 1050, 0.1, (share) => Math.sin(Math.PI * share ** 0.6))]),
    // Lasts 1.5 seconds, so that it fits twice into the construction of a room.
    build: () =>
        together(
            1.5,
            ...[0, 0.25, 0.5, 0.625].map((at, i): Part => [at, hammer(i % 2 ? 330 : 290)]),
            [0.8, saw(), 0.55],
            [1.1, saw(), 0.6],
        ),
    button: () => together(0.12, [0, wood(620), 0.9], [0.012, glide(900, 1250, 0.05), 0.18]),
    cheer: () =>
        inRoom(
            together(
                1.7,
                ...run(marimba, 'C5 E5 G5', 0.11),
                ...run(glockenspiel, 'C6 G5 C6', 0.16, 1.1, 0.33),
                ...[0.4, 0.55, 0.7, 0.85, 1, 1.15].map((at): Part => [at, clap(), 0.8]),
            ),
        ),
    fighting: () =>
        together(
            0.9,
            ...[0, 0.2, 0.36, 0.58].map((at, i): Part => [at, glide(190 + 40 * (i % 2), 70, 0.14)]),
            [0.1, glide(300, 620, 0.18), 0.4],
            [0.46, glide(620, 280, 0.2), 0.4],
        ),
    // The Westminster chimes.
    goclass: () => inRoom(together(3.6, ...run(chime, 'E5 C5 D5 G4', 0.55, 2), [2.2, chime('C5', 1.4), 0.5])),
    goschoolaudio: () => inRoom(together(2.2, ...run(kalimba, 'F4 A4 C5 F5 A5', 0.16, 1.4), ...birds())),
    incometips: () => together(0.7, [0, coin(1320), 0.8], [0.09, coin(1760)]),
    leaveschool: () => inRoom(together(3.2, ...run(chime, 'G4 D5 E5 C5', 0.5, 1.7), [2, kalimba('C6', 1.1), 0.25])),
    money: () =>
        together(1.1, ...[1568, 1760, 1480, 1976, 1661, 2093, 1760].map((tone, i): Part => [i * 0.075, coin(tone)])),
    skill: () =>
        inRoom(together(1.5, [0, glide(400, 1600, 0.4), 0.25], ...run(glockenspiel, 'C5 E5 G5 B5 C6 E6', 0.07, 1))),
    upgrade: () =>
        inRoom(together(1.3, ...run(marimba, 'F4 A4 C5', 0.09), ...run(glockenspiel, 'F5 A5', 0.1, 0.9, 0.27))),
    warning: () =>
        together(0.75, [0, marimba('E4', 0.35)], [0, marimba('Bb4', 0.35), 0.5], [0.28, marimba('E4', 0.45)]),
    whistle: () => together(0.6, [0, whistle()]),
};
