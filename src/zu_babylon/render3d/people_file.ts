import { jointPlace } from 'engine/crowd/bake';
import type { Figure, Person, Skeleton } from 'engine/crowd/body';
import { encodePoseTable, type PoseTable } from 'engine/crowd/pose_table';
import { addAnimations } from './anim_file';

const FLOAT = 5126;
const UNSIGNED_SHORT = 5123;
const UNSIGNED_BYTE = 5121;
const SIGNED_BYTE = 5120;

const FIGURES = 'figures.mesh.bin';
/** People lift their arms and jump; their boxes leave room for it. */
const ROOM = 0.2;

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

/** One figure's part of the buffer that all people's files share. */
class FigureViews {
    readonly views: View[] = [];
    readonly accessors: Accessor[] = [];

    constructor(private readonly bytes: number[]) {}

    add(data: Uint8Array, accessor: Omit<Accessor, 'bufferView'>, byteStride?: number): number {
        while (this.bytes.length % 4) this.bytes.push(0);
        const byteOffset = this.bytes.length;
        for (const byte of data) this.bytes.push(byte);
        this.views.push({ buffer: 0, byteOffset, byteLength: data.length, ...(byteStride && { byteStride }) });
        return this.accessors.push({ bufferView: this.views.length - 1, ...accessor }) - 1;
    }
}

const bytesOf = (data: ArrayBufferView) => new Uint8Array(data.buffer, data.byteOffset, data.byteLength);

const boxOf = ({ positions }: Figure): { min: number[]; max: number[] } => {
    const extent = (axis: number) =>
        positions.filter((_, i) => i % 3 === axis).reduce((a, b) => Math.max(a, Math.abs(b)));
    const side = Math.max(extent(0), extent(2)) + ROOM;
    return { min: [-side, 0, -side], max: [side, extent(1) + ROOM, side] };
};

const addFigure = (bytes: number[], figure: Figure, skeleton: Skeleton, bones: string[]) => {
    const views = new FigureViews(bytes);
    const count = figure.positions.length / 3;
    // Each vertex is stored from the joint it turns about.
    const hanging = figure.positions.map(
        (value, i) => value - jointPlace(skeleton, figure.build, bones[figure.parts[Math.floor(i / 3) * 4]])[i % 3],
    );
    const normals = new Int8Array(count * 4);
    figure.normals.forEach((value, i) => {
        normals[Math.floor(i / 3) * 4 + (i % 3)] = Math.round(value * 127);
    });
    const attributes = {
        POSITION: views.add(bytesOf(hanging), { componentType: FLOAT, count, type: 'VEC3', ...boxOf(figure) }),
        NORMAL: views.add(bytesOf(normals), { componentType: SIGNED_BYTE, normalized: true, count, type: 'VEC3' }, 4),
        _CROWDPART: views.add(figure.parts, { componentType: UNSIGNED_BYTE, count, type: 'VEC4' }),
    };
    const indices = views.add(bytesOf(figure.indices), {
        componentType: UNSIGNED_SHORT,
        count: figure.indices.length,
        type: 'SCALAR',
    });
    return { ...views, attributes, indices, build: figure.build };
};

/**
 * All files of the people, by name: a small glTF for each person, the figures and clips that they share, and the table of
 * poses and outfits.
 */
export const writePeople = (
    skeleton: Skeleton,
    figures: Figure[],
    people: Person[],
    table: PoseTable,
    tableName = 'mod_student01.sklai',
): Map<string, Uint8Array> => {
    const files = new Map<string, Uint8Array>();
    const bytes: number[] = [];
    const added = new Map(figures.map((figure) => [figure.name, addFigure(bytes, figure, skeleton, table.bones)]));
    people.forEach((person, i) => {
        const figure = added.get(person.figure);
        if (!figure) throw new Error(`${person.id} wants an unknown figure "${person.figure}"`);
        const { views, accessors, attributes, indices, build } = figure;
        const instanceID = `figure_${person.figure}`;
        const gltf = {
            asset: { version: '2.0', extras: { leftHanded: true } },
            scene: 0,
            scenes: [{ nodes: [0] }],
            nodes: [
                { name: person.id, mesh: 0, extras: { instanceID, person: [table.poseRows + i, ...person.wears] } },
            ],
            materials: [{ name: 'FOLK' }],
            meshes: [{ geometry: instanceID, primitives: [{ attributes, indices, material: 0 }] }],
            buffers: [{ uri: FIGURES, byteLength: bytes.length }],
            bufferViews: views,
            accessors,
        };
        const clips = table.clips.filter((clip) => clip.build === build);
        const keys = `${build}.anim.bin`;
        const animations = clips.map(({ name, first, count, seconds }) => ({
            name,
            tracks: [{ node: 0, path: 'crowdRow' as const, times: [0, seconds], values: [first, first + count - 1] }],
        }));
        files.set(keys, addAnimations(gltf, keys, animations));
        files.set(`${person.id}.gltf`, new TextEncoder().encode(JSON.stringify(gltf)));
    });
    files.set(FIGURES, Uint8Array.from(bytes));
    files.set(tableName, encodePoseTable(table));
    return files;
};
