/** Sample rate in Hz. */
export const RATE = 22050;

export type Wave = Float32Array;

export const silence = (seconds: number): Wave => new Float32Array(Math.round(seconds * RATE));

/**
 * Mixes a sound into a wave, `at` seconds after the wave's start. What exceeds the end is cut off, or continues at the
 * start if the wave is a loop.
 */
export function add(into: Wave, sound: Wave, at = 0, gain = 1, isLoop = false): Wave {
    const start = Math.round(at * RATE);
    const last = isLoop ? sound.length : Math.min(sound.length, into.length - start);
    for (let i = 0; i < last; i++) into[(start + i) % into.length] += gain * sound[i];
    return into;
}

/** A partial of a tone: frequency ratio, gain, and the seconds in which it fades to about a third. */
export type Partial = readonly [ratio: number, gain: number, fade: number];

const ATTACK = 0.002;
const RELEASE = 0.02;

/** A tone that was struck or plucked. */
export function struck(frequency: number, seconds: number, partials: readonly Partial[]): Wave {
    const wave = silence(seconds);
    for (const [ratio, gain, fade] of partials) {
        const step = (2 * Math.PI * frequency * ratio) / RATE;
        // Partials above half the sample rate would be heard as lower tones (aliasing).
        if (step > 0.9 * Math.PI) continue;
        for (let i = 0; i < wave.length; i++) wave[i] += gain * Math.sin(step * i) * Math.exp(-i / (fade * RATE));
    }
    return soften(wave);
}

/** A tone that glides between two frequencies. `shape` returns its volume (0 to 1) after a share of its length. */
export function glide(from: number, to: number, seconds: number, shape = (share: number) => 1 - share): Wave {
    const wave = silence(seconds);
    let phase = 0;
    for (let i = 0; i < wave.length; i++) {
        const share = i / wave.length;
        phase += (2 * Math.PI * from * (to / from) ** share) / RATE;
        wave[i] = Math.sin(phase) * shape(share);
    }
    return soften(wave);
}

/** Noise between two frequencies, the same at every build. */
export function noise(seconds: number, low: number, high: number, fade = seconds): Wave {
    const wave = silence(seconds);
    const [rise, fall] = [1 - Math.exp((-2 * Math.PI * high) / RATE), 1 - Math.exp((-2 * Math.PI * low) / RATE)];
    let [seed, smooth, slow] = [12345, 0, 0];
    for (let i = 0; i < wave.length; i++) {
        seed = (Math.imul(seed, 1103515245) + 12345) >>> 0;
        smooth += rise * (seed / 2 ** 31 - 1 - smooth);
        slow += fall * (smooth - slow);
        wave[i] = (smooth - slow) * Math.exp(-i / (fade * RATE));
    }
    return soften(wave);
}

/** Fades the start and the end, to avoid clicks. */
export function soften(wave: Wave): Wave {
    const [attack, release] = [ATTACK * RATE, Math.min(RELEASE * RATE, wave.length / 2)];
    for (let i = 0; i < wave.length; i++) wave[i] *= Math.min(1, i / attack, (wave.length - 1 - i) / release);
    return wave;
}

/** Seconds after which the sound returns from each wall. */
const ECHO_DELAYS = [0.0297, 0.0371, 0.0411, 0.0437];

/** Adds reverb. `amount` is its volume, `echo` the share that each wall reflects. */
export function inRoom(wave: Wave, amount = 0.18, echo = 0.6, isLoop = false): Wave {
    const wet = new Float32Array(wave.length);
    for (const seconds of ECHO_DELAYS) {
        const delay = Math.round(seconds * RATE);
        const back = new Float32Array(wave.length);
        let dull = 0;
        // A loop is processed twice, so that the reverb of its end is heard at its start.
        for (let i = 0; i < wave.length * (isLoop ? 2 : 1); i++) {
            const at = i % wave.length;
            const before = i < delay ? 0 : back[(at - delay + wave.length) % wave.length];
            dull += 0.45 * (before - dull);
            back[at] = wave[at] + echo * dull;
        }
        for (let i = 0; i < wet.length; i++) wet[i] += (back[i] - wave[i]) / ECHO_DELAYS.length;
    }
    return wave.map((value, i) => value + amount * 4 * wet[i]);
}

/** Cutoff frequency in Hz: the small speakers of phones hardly play lower tones. */
const LOWEST_ON_PHONES = 500;

/** Returns a wave as a phone's speaker plays it: through a Butterworth high-pass filter of second order. */
function playOnPhone(wave: Wave): Wave {
    const angle = (2 * Math.PI * LOWEST_ON_PHONES) / RATE;
    const [cosine, damping] = [Math.cos(angle), Math.sin(angle) / Math.SQRT2];
    let [in1, in2, out1, out2] = [0, 0, 0, 0];
    return wave.map((value) => {
        const input = ((1 + cosine) / 2) * (value - 2 * in1 + in2);
        const output = (input + 2 * cosine * out1 - (1 - damping) * out2) / (1 + damping);
        [in1, in2, out1, out2] = [value, in1, output, out1];
        return output;
    });
}

/** Returns the root mean square (RMS) of the loudest tenth of a second on a phone's speaker. */
export function loudnessOf(wave: Wave): number {
    const heard = playOnPhone(wave);
    const size = Math.min(wave.length, Math.round(0.1 * RATE));
    let [sum, most] = [0, 0];
    for (let i = 0; i < wave.length; i++) {
        sum += heard[i] ** 2 - (i >= size ? heard[i - size] ** 2 : 0);
        most = Math.max(most, sum);
    }
    return Math.sqrt(most / size);
}

const MAX_PEAK = 0.92;

/** Scales a wave to this loudness, or less if it would be clipped. */
export function level(wave: Wave, loudness: number): Wave {
    const peak = wave.reduce((most, value) => Math.max(most, Math.abs(value)), 0);
    const gain = Math.min(loudness / loudnessOf(wave), MAX_PEAK / peak);
    return wave.map((value) => value * gain);
}

const LETTERS: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

/** Returns the frequency of a note in Hz: "A4" is 440; "Bb3" has a flat. */
export function pitch(name: string): number {
    const flat = name[1] === 'b' ? 1 : 0;
    const steps = LETTERS[name[0]] - flat + 12 * Number(name.slice(1 + flat));
    return 440 * 2 ** ((steps - 57) / 12);
}
