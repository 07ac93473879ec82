/** Properties that animations can change. Files store their indices, so only append new ones. */
export const targetPathType = [
    'translation',
    'rotation',
    'scale',
    'weights',
    'rotation_eular',
    'zuIsActive',
    'color',
    'alpha',
    'alphacutoff',
    'uOffset',
    'vOffset',
    'uScale',
    'vScale',
    'per',
    'ort',
    'intensity',
    'lightdiffuse',
    'crowdRow',
    'night',
] as const;
export type TargetPath = (typeof targetPathType)[number];

export const interpolationType = ['STEP', 'LINEAR', 'CUBICSPLINE', 'ZUCUBICSPLINE'] as const;
export type Interpolation = (typeof interpolationType)[number];

/** Target path, node, interpolation, number of keys, and where in the buffer the times and the values begin (bytes). */
export type Channel = [path: number, node: number, interpolation: number, keys: number, times: number, values: number];

export interface KeyData {
    input: Float32Array;
    output: Float32Array;
    interpolation: number;
}

export interface Track {
    node: number;
    path: TargetPath;
    /** Seconds. */
    times: number[];
    /** Numbers of all keys in sequence. A key can have several, such as the coordinates of a position. */
    values: number[];
    interpolation?: Interpolation;
}

interface AnimatedFile {
    asset: unknown;
    buffers?: { uri?: string; byteLength: number }[];
    animations?: unknown[];
}

/** Adds animations to a glTF file. Returns the bytes of the new buffer that contains the keys. */
export const addAnimations = (
    gltf: AnimatedFile,
    uri: string,
    animations: { name: string; tracks: Track[] }[],
): Uint8Array => {
    const numbers: number[] = [];
    const places = new Map<string, number>();
    const store = (values: number[]) => {
        const key = values.join();
        const known = places.get(key);
        if (known !== undefined) return known;
        const place = numbers.length * 4;
        places.set(key, place);
        for (const value of values) numbers.push(value);
        return place;
    };
    gltf.buffers ??= [];
    gltf.animations ??= [];
    const buffer = gltf.buffers.length;
    for (const { name, tracks } of animations) {
        const channels = tracks.map(
            ({ node, path, times, values, interpolation = 'LINEAR' }): Channel => [
                targetPathType.indexOf(path),
                node,
                interpolationType.indexOf(interpolation),
                times.length,
                store(times),
                store(values),
            ],
        );
        gltf.animations.push({ name, buffer, channels });
    }
    const bytes = new Uint8Array(Float32Array.from(numbers).buffer);
    gltf.buffers.push({ uri, byteLength: bytes.length });
    return bytes;
};

/** Reads the keys of a channel. A value has `width` numbers, and a key has `valuesPerKey` values. */
export const readKeyData = (bytes: Uint8Array, channel: Channel, width: number, valuesPerKey: number): KeyData => {
    const [, , interpolation, keys, times, values] = channel;
    const floats = (from: number, count: number) => {
        const end = from + count * 4;
        if (end > bytes.byteLength) throw new Error(`The animation buffer ends before byte ${end}`);
        return new Float32Array(bytes.slice(from, end).buffer);
    };
    return { input: floats(times, keys), output: floats(values, keys * width * valuesPerKey), interpolation };
};
