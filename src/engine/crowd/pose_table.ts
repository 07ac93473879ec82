/** One clip of one trade: `count` rows of the table from `first` on, spread evenly over its seconds. */
export interface PoseClip {
    name: string;
    moves: string;
    first: number;
    count: number;
    seconds: number;
    loops: boolean;
}

/**
 * All poses of all people as the texels of one texture. A row is one moment of one clip: `TEXELS_PER_BONE` texels for
 * each bone, then one with the variant that each slot shows.
 */
export interface PoseTable {
    bones: string[];
    clips: PoseClip[];
    rows: number;
    texels: Uint8Array;
}

export const TEXELS_PER_BONE = 4;
export const POSE_BYTES = TEXELS_PER_BONE * 4;
export const texelsOf = (bones: number): number => bones * TEXELS_PER_BONE + 1;
export const rowBytesOf = (bones: number): number => texelsOf(bones) * 4;

/** Transform of a bone: rotation as a quaternion (x, y, z, w), position of the joint (x, y, z) and a scale. */
export type BonePose = Float32Array;
export const POSE_VALUES = 8;

/** Values are rounded to multiples of this: the difference is invisible, and the file compresses better. */
const ROUNDING_STEP = 16;

const isTurn = (value: number) => value < 4;

export const writePose = (texels: Uint8Array, at: number, pose: BonePose): void => {
    for (let i = 0; i < POSE_VALUES; i++) {
        const share = isTurn(i) ? (pose[i] + 1) / 2 : (pose[i] + 2) / 4;
        const stored = Math.min(
            65535,
            Math.round((Math.min(1, Math.max(0, share)) * 65535) / ROUNDING_STEP) * ROUNDING_STEP,
        );
        texels[at + i * 2] = stored >> 8;
        texels[at + i * 2 + 1] = stored & 255;
    }
};

const readValue = (table: PoseTable, row: number, bone: number, value: number): number => {
    const at = row * rowBytesOf(table.bones.length) + bone * POSE_BYTES + value * 2;
    const share = (table.texels[at] * 256 + table.texels[at + 1]) / 65535;
    return isTurn(value) ? share * 2 - 1 : share * 4 - 2;
};

/** Interpolates two rows like the vertex shader, for people that are drawn separately and nodes that follow a bone. */
export const mixPose = (
    table: PoseTable,
    bone: number,
    rowA: number,
    rowB: number,
    share: number,
    into: BonePose,
): BonePose => {
    let dot = 0;
    for (let i = 0; i < 4; i++) dot += readValue(table, rowA, bone, i) * readValue(table, rowB, bone, i);
    const shareOfTurn = dot < 0 ? -share : share;
    let length = 0;
    for (let i = 0; i < POSE_VALUES; i++) {
        const b = readValue(table, rowB, bone, i) * (isTurn(i) ? shareOfTurn : share);
        into[i] = readValue(table, rowA, bone, i) * (1 - share) + b;
        if (isTurn(i)) length += into[i] * into[i];
    }
    length = Math.sqrt(length);
    for (let i = 0; i < 4; i++) into[i] /= length;
    return into;
};

/** Returns the variant that each slot shows in this row of the table. */
export const shownAt = (table: PoseTable, row: number): Uint8Array => {
    const at = (row + 1) * rowBytesOf(table.bones.length);
    return table.texels.subarray(at - 4, at);
};

type Header = Omit<PoseTable, 'texels'>;

/** Swaps rows and columns. Values change little from row to row, so the file compresses better. */
const transpose = (bytes: Uint8Array, width: number): Uint8Array => {
    const height = bytes.length / width;
    const turned = new Uint8Array(bytes.length);
    for (let y = 0; y < height; y++) for (let x = 0; x < width; x++) turned[x * height + y] = bytes[y * width + x];
    return turned;
};

/** File format: length of the header (four bytes, little-endian), the header as JSON, the transposed texel bytes. */
export const encodePoseTable = ({ texels, ...head }: PoseTable): Uint8Array => {
    const text = new TextEncoder().encode(JSON.stringify(head satisfies Header));
    const file = new Uint8Array(4 + text.length + texels.length);
    new DataView(file.buffer).setUint32(0, text.length, true);
    file.set(text, 4);
    file.set(transpose(texels, rowBytesOf(head.bones.length)), 4 + text.length);
    return file;
};

export const decodePoseTable = (file: Uint8Array): PoseTable => {
    const length = new DataView(file.buffer, file.byteOffset, file.byteLength).getUint32(0, true);
    const head: Header = JSON.parse(new TextDecoder().decode(file.subarray(4, 4 + length)));
    const texels = file.subarray(4 + length);
    const expected = head.rows * rowBytesOf(head.bones.length);
    if (texels.length !== expected) {
        throw new Error(`The pose table is damaged: ${texels.length} bytes of texels instead of ${expected}`);
    }
    return { ...head, texels: transpose(texels, head.rows) };
};
