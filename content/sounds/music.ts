import { bass, glockenspiel, kalimba, ukulele } from './instruments';
import { add, inRoom, pitch, RATE, silence, type Wave } from './kit';

type Instrument = (note: string, seconds: number) => Wave;

interface Bar {
    /** Lowest note first. */
    chord: string;
    /** Notes with their lengths in eighths; a dot is a rest. */
    tune: string;
}

const bars = (...lines: [chord: string, tune: string][]): Bar[] => lines.map(([chord, tune]) => ({ chord, tune }));

const walk = bars(
    ['F2 A3 C4 F4', 'A4 2 C5 2 F5 3 C5 1'],
    ['D2 A3 D4 F4', 'D5 2 A4 2 F4 3 . 1'],
    ['Bb2 Bb3 D4 F4', 'Bb4 2 D5 2 F5 3 D5 1'],
    ['C2 G3 C4 E4', 'C5 2 G4 2 E4 2 G4 2'],
    ['F2 A3 C4 F4', 'A4 2 C5 2 A5 3 G5 1'],
    ['D2 A3 D4 F4', 'F5 2 D5 2 A4 3 . 1'],
    ['G2 Bb3 D4 G4', 'Bb4 2 D5 2 C5 2 Bb4 2'],
    ['F2 A3 C4 F4', 'A4 4 . 4'],
);

const clouds = bars(
    ['Bb2 Bb3 D4 F4', 'D5 3 F5 1 Bb5 4'],
    ['F2 A3 C4 F4', 'A5 3 F5 1 C5 4'],
    ['G2 Bb3 D4 G4', 'Bb4 3 D5 1 G5 4'],
    ['C2 G3 C4 E4', 'E5 3 G5 1 E5 2 C5 2'],
    ['Bb2 Bb3 D4 F4', 'F5 3 D5 1 Bb4 4'],
    ['A2 A3 C4 F4', 'C5 3 A4 1 F4 4'],
    ['G2 Bb3 D4 G4', 'G4 2 Bb4 2 D5 2 F5 2'],
    ['C2 G3 Bb3 E4', 'E5 2 D5 2 C5 4'],
);

const home = bars(
    ['F2 A3 C4 F4', '. 2 C5 2 A4 2 C5 2'],
    ['D2 A3 D4 F4', 'F5 4 D5 2 . 2'],
    ['Bb2 Bb3 D4 F4', '. 2 D5 2 Bb4 2 D5 2'],
    ['C2 G3 C4 E4', 'G5 4 E5 2 . 2'],
    ['A2 A3 C4 E4', 'C5 2 E5 2 A5 2 E5 2'],
    ['D2 A3 D4 F4', 'F5 2 D5 2 A4 4'],
    ['G2 Bb3 D4 G4', 'Bb4 2 D5 2 C5 2 E5 2'],
    ['F2 A3 C4 F4', 'F5 4 . 4'],
);

const sleep = bars(
    ['F2 A3 C4 F4', 'C5 4 A4 2 C5 2'],
    ['Bb2 Bb3 D4 F4', 'D5 4 Bb4 4'],
    ['C2 G3 C4 E4', 'C5 4 G4 2 E4 2'],
    ['F2 A3 C4 F4', 'F4 6 . 2'],
);

/** For each eighth of a bar: which of the chord's three upper notes is plucked, 1 to 3. */
const PICKING = [1, 2, 3, 2, 1, 3, 2, 3];
const RINGING = 1.5;

/** A sine tone that slowly swells and fades, for the background. */
function breath(note: string, seconds: number): Wave {
    const wave = silence(seconds);
    const step = (2 * Math.PI * pitch(note)) / RATE;
    return wave.map((_, i) => Math.sin(step * i) * Math.sin((Math.PI * i) / wave.length) ** 2);
}

/** Renders a score as a loop: tones that outlast its end are mixed into its start. */
function perform(score: Bar[], tempo: number, voice: Instrument, isPicked = true): Wave {
    const eighth = 30 / tempo;
    const bar = 8 * eighth;
    const loop = silence(score.length * bar);
    const mix = (sound: Wave, at: number, gain: number) => add(loop, sound, at, gain, true);
    score.forEach(({ chord, tune }, i) => {
        const start = i * bar;
        const [low, ...strings] = chord.split(' ');
        mix(bass(low, RINGING), start, 0.34);
        mix(bass(low, RINGING), start + 5 * eighth, 0.18);
        for (const note of strings) mix(breath(note, 1.6 * bar), start - 0.3 * bar + loop.length / RATE, 0.045);
        if (isPicked) {
            PICKING.forEach((string, at) => {
                mix(ukulele(strings[string - 1], RINGING), start + at * eighth, at % 4 ? 0.075 : 0.11);
            });
        }
        const words = tune.split(' ');
        for (let at = 0, j = 0; j < words.length; at += Number(words[j + 1]), j += 2) {
            if (words[j] !== '.') mix(voice(words[j], RINGING), start + at * eighth, at === 0 ? 0.34 : 0.28);
        }
    });
    return inRoom(loop, 0.1, 0.55, true);
}

export const schoolMusic = () => perform([...walk, ...clouds, ...home], 88, kalimba);
export const nightMusic = () => perform(sleep, 66, glockenspiel, false);
