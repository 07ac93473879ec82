/*
 * Turns crowd figures into the contents of files, held in memory and keyed by file name.
 * `writePeople` groups the figures by build, has `dataOf` convert each one into five blocks of
 * bytes, and has `writeBuffer` pack the blocks of a build into one shared buffer. Each figure then
 * gets a small glTF that points to its own ranges of that buffer. The order POSITION, NORMAL,
 * COLOR_0, _CROWDPART, indices is written out in `dataOf`, `writeBuffer` and `writePeople`; the
 * three must agree, because views and accessors are matched by position alone.
 */
import { jointPosition } from 'engine/crowd/bake';
import type { Figure, Skeleton } from 'engine/crowd/body';
import { encodePoseTable, type PoseTable } from 'engine/crowd/pose_table';
import { addAnimations } from './anim_file';

const FLOAT = 5126;
const UNSIGNED_SHORT = 5123;
const UNSIGNED_BYTE = 5121;
const SIGNED_BYTE = 5120;

/** Positions are rounded to 1/1024 unit: the difference is invisible, and the file compresses better. */
const STEPS_PER_UNIT = 1024;
/** Margin at the sides and the top of bounding boxes, since people lift their arms and jump. */
const BOX_MARGIN = 0.2;

interface Accessor {
    bufferView: number;
    componentType: number;
    count: number;
    type: string;
    normalized?: boolean;
    min?: number[];
    max?: number[];
}
interface View {
    buffer: number;
    byteOffset: number;
    byteLength: number;
    byteStride?: number;
}

type Attribute = 'POSITION' | 'NORMAL' | 'COLOR_0' | '_CROWDPART' | 'indices';
type Data = Record<Attribute, { bytes: Uint8Array; accessor: Omit<Accessor, 'bufferView'>; byteStride?: number }>;

/**
 * This is a view of the same memory, not a copy. Offset and length are passed on, so that an array
 * covering just a part of its buffer yields only that part.
 */
const bytesOf = (data: ArrayBufferView) => new Uint8Array(data.buffer, data.byteOffset, data.byteLength);

/**
 * The box is measured on the figure's original positions, not on the joint-relative ones that are
 * stored, so `min` and `max` don't describe the bytes of the POSITION accessor. The figure needs
 * at least one vertex, since `reduce` has no start value and throws on an empty list.
 */
const boxOf = ({ positions }: Figure): { min: number[]; max: number[] } => {
    const extent = (axis: number) =>
        positions.filter((_, i) => i % 3 === axis).reduce((a, b) => Math.max(a, Math.abs(b)));
    // The wider of x and z counts for both axes: extents of 0.3 and 0.2 give a side of 0.5, so the
    // box runs from -0.5 to 0.5 on each.
    const side = Math.max(extent(0), extent(2)) + BOX_MARGIN;
    return { min: [-side, 0, -side], max: [side, extent(1) + BOX_MARGIN, side] };
};

const dataOf = (figure: Figure, skeleton: Skeleton, bones: string[]): Data => {
    const count = figure.positions.length / 3;
    // Positions are relative to the joint about which the vertex rotates.
    const relative = figure.positions.map((value, i) => {
        // `parts` has two bytes per vertex, and the first is an index into `bones`. For value 16,
        // the y of vertex 5, the index is read at 5 * 2 = 10. The bones must therefore be in the
        // order that was used when the parts were assigned.
        const joint = jointPosition(skeleton, figure.build, bones[figure.parts[Math.floor(i / 3) * 2]]);
        // For example, 0.3 becomes 307 / 1024 = 0.2998. The error is at most half a step.
        return Math.round((value - joint[i % 3]) * STEPS_PER_UNIT) / STEPS_PER_UNIT;
    });
    // Each normal takes four bytes, of which the last stays 0. This keeps every normal on a 4-byte
    // boundary, and the view's `byteStride` of 4 tells readers to skip the spare byte.
    const normals = new Int8Array(count * 4);
    figure.normals.forEach((value, i) => {
        // Maps -1 to 1 onto -127 to 127. Value 4, the y of vertex 1, goes to byte 1 * 4 + 1 = 5.
        normals[Math.floor(i / 3) * 4 + (i % 3)] = Math.round(value * 127);
    });
    // Colours add `normalized`, so that 255 is read as 1. Parts must not, since they are indices
    // and have to stay whole numbers.
    const ofBytes = { componentType: UNSIGNED_BYTE, count };
    return {
        POSITION: {
            bytes: bytesOf(relative),
            accessor: { componentType: FLOAT, count, type: 'VEC3', ...boxOf(figure) },
        },
        NORMAL: {
            bytes: bytesOf(normals),
            accessor: { componentType: SIGNED_BYTE, normalized: true, count, type: 'VEC3' },
            byteStride: 4,
        },
        COLOR_0: { bytes: figure.colours, accessor: { ...ofBytes, normalized: true, type: 'VEC3' } },
        _CROWDPART: { bytes: figure.parts, accessor: { ...ofBytes, type: 'VEC2' } },
        indices: {
            bytes: bytesOf(figure.indices),
            accessor: { componentType: UNSIGNED_SHORT, count: figure.indices.length, type: 'SCALAR' },
        },
    };
};

/** Writes many figures into one buffer, sorted by attribute: bodies are similar, so the file compresses better. */
const writeBuffer = (figures: Data[]) => {
    const pieces: [bytes: Uint8Array, at: number][] = [];
    let length = 0;
    const views: View[][] = figures.map(() => []);
    // With attributes in the outer loop, the same attribute of all figures lies together, while
    // each figure still collects its five views in this order.
    for (const attribute of ['POSITION', 'NORMAL', 'COLOR_0', '_CROWDPART', 'indices'] as const) {
        figures.forEach((figure, i) => {
            const { bytes: own, byteStride } = figure[attribute];
            // Every block starts at a multiple of 4, as glTF requires for floats: after 10 bytes,
            // the next block starts at 12. The skipped bytes stay 0.
            const byteOffset = Math.ceil(length / 4) * 4;
            views[i].push({
                buffer: 0,
                byteOffset,
                byteLength: own.length,
                ...(byteStride && { byteStride }),
            });
            pieces.push([own, byteOffset]);
            length = byteOffset + own.length;
        });
    }
    // The buffer can be created only now, when the offsets of all blocks and the total length are
    // known.
    const bytes = new Uint8Array(length);
    for (const [piece, at] of pieces) bytes.set(piece, at);
    return { bytes, views };
};

/**
 * Returns all files of people by name: a small glTF for each person, the meshes of each build, the clips of each trade,
 * and the pose table.
 */
export const writePeople = (
    skeleton: Skeleton,
    figures: Figure[],
    table: PoseTable,
    tableName = 'mod_student01.sklai',
): Map<string, Uint8Array> => {
    const files = new Map<string, Uint8Array>();
    for (const build of new Set(figures.map((figure) => figure.build))) {
        // Serves both as the key in the result and as the buffer's `uri` in each glTF, so the two
        // can't differ.
        const uri = `${build}.mesh.bin`;
        const ofBuild = figures.filter((figure) => figure.build === build);
        const data = ofBuild.map((figure) => dataOf(figure, skeleton, table.bones));
        const { bytes, views } = writeBuffer(data);
        files.set(uri, bytes);
        ofBuild.forEach(({ id, moves }, i) => {
            // `Object.values` follows the order of the literal in `dataOf`, so accessor n uses
            // view n. The fixed numbers in `attributes` and `indices: 4` rely on this.
            const accessors = Object.values(data[i]).map(({ accessor }, bufferView) => ({ bufferView, ...accessor }));
            const attributes = { POSITION: 0, NORMAL: 1, COLOR_0: 2, _CROWDPART: 3 };
            const gltf = {
                asset: { version: '2.0', extras: { leftHanded: true } },
                scene: 0,
                scenes: [{ nodes: [0] }],
                nodes: [{ name: id, mesh: 0, extras: { instanceID: id, person: true } }],
                materials: [{ name: 'FOLK' }],
                meshes: [{ geometry: id, primitives: [{ attributes, indices: 4, material: 0 }] }],
                buffers: [{ uri, byteLength: bytes.length }],
                bufferViews: views[i],
                accessors,
            };
            // Figures with the same `moves` select the same clips and write to the same file name,
            // so the last of them determines the entry.
            const clips = table.clips.filter((clip) => clip.moves === moves);
            // A clip is a straight run through rows of the pose table. With `first` 40, `count` 31
            // and `seconds` 1, the track goes from row 40 at 0 s to row 70 at 1 s.
            const animations = clips.map(({ name, first, count, seconds }) => ({
                name,
                tracks: [
                    { node: 0, path: 'crowdRow' as const, times: [0, seconds], values: [first, first + count - 1] },
                ],
            }));
            files.set(`${moves}.anim.bin`, addAnimations(gltf, `${moves}.anim.bin`, animations));
            // The glTF becomes text only after `addAnimations` has received it, so that anything
            // added to the object there is included.
            files.set(`${id}.gltf`, new TextEncoder().encode(JSON.stringify(gltf)));
        });
    }
    files.set(tableName, encodePoseTable(table));
    return files;
};
