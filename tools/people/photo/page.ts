import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { Engine } from '@babylonjs/core/Engines/engine';
import { Material } from '@babylonjs/core/Materials/material';
import { Color4 } from '@babylonjs/core/Maths/math.color';
import { Matrix, Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector';
import '@babylonjs/core/Meshes/instancedMesh';
import { VertexBuffer } from '@babylonjs/core/Buffers/buffer';
import { Mesh } from '@babylonjs/core/Meshes/mesh';
import { VertexData } from '@babylonjs/core/Meshes/mesh.vertexData';
import { Scene } from '@babylonjs/core/scene';
import { jointPosition } from 'engine/crowd/bake';
import type { Figure, Skeleton } from 'engine/crowd/body';
import { Crowd } from 'engine/crowd/crowd';
import { prepareFigure } from 'engine/crowd/figure_mesh';
import { PersonRig } from 'engine/crowd/person_rig';
import type { PoseTable } from 'engine/crowd/pose_table';
import { SchoolLight } from 'zu_babylon/look/light';
import { sharedMaterial } from 'zu_babylon/look/materials';
import { draw, pointCamera, radians } from '../../models/photo/draw';
import { readModel } from '../../models/photo/read';
import type { Photo } from './shoot';

export interface Cast {
    skeleton: Skeleton;
    table: PoseTable;
    figures: Figure[];
}

const place = (at: number[], turn = 0) =>
    Matrix.Compose(Vector3.One(), Quaternion.RotationYawPitchRoll(radians(turn), 0, 0), Vector3.FromArray(at));

/** Creates the mesh of a figure, of which the people in the picture are instances. */
const createFigure = ({ figures, skeleton, table }: Cast, id: string, scene: Scene): Mesh => {
    const figure = figures.find((one) => one.id === id)!;
    const mesh = new Mesh(id, scene);
    const data = new VertexData();
    data.positions = figure.positions.map(
        (value, i) =>
            value - jointPosition(skeleton, figure.build, table.bones[figure.parts[Math.floor(i / 3) * 2]])[i % 3],
    );
    data.normals = figure.normals;
    data.indices = figure.indices;
    data.applyToMesh(mesh);
    const engine = scene.getEngine();
    const bytes = (kind: string, values: Uint8Array, size: number, normalized: boolean) =>
        mesh.setVerticesBuffer(
            new VertexBuffer(engine, values, kind, {
                stride: size,
                size,
                type: VertexBuffer.UNSIGNED_BYTE,
                normalized,
                useBytes: true,
            }),
        );
    bytes(VertexBuffer.ColorKind, figure.colours, 3, true);
    bytes('crowdPart', figure.parts, 2, false);
    mesh.sideOrientation = Material.ClockWiseSideOrientation;
    mesh.alwaysSelectAsActiveMesh = true;
    mesh.material = sharedMaterial('FOLK', scene)!;
    prepareFigure(mesh);
    mesh.setEnabled(false);
    return mesh;
};

const drawModel = async (id: string, matrix: Matrix, scene: Scene): Promise<void> => {
    const [gltf, buffer] = await Promise.all([
        fetch(`/files/${id}.gltf`).then((answer) => answer.json()),
        fetch(`/files/${id}.mesh.bin`).then((answer) => answer.arrayBuffer()),
    ]);
    for (const drawn of readModel(gltf, new DataView(buffer)))
        draw(
            scene,
            drawn,
            drawn.places.map((own) => own.multiply(matrix)),
        );
};

let engine: Engine | undefined;

const shoot = async (photo: Photo, cast: Cast): Promise<number> => {
    engine?.dispose();
    document.querySelector('canvas')?.remove();
    const canvas = document.body.appendChild(document.createElement('canvas'));
    [canvas.width, canvas.height] = [photo.width, photo.height];
    engine = new Engine(canvas, true, { disableWebGL2Support: true, preserveDrawingBuffer: true });
    if (photo.weakGpu) Object.assign(engine.getCaps(), { maxVertexTextureImageUnits: 0, instancedArrays: false });
    const scene = new Scene(engine);
    scene.clearColor = photo.cutout ? new Color4(0, 0, 0, 0) : Color4.FromHexString(photo.background ?? '#F4D8A6FF');
    new SchoolLight(scene).night = photo.night ?? 0;
    pointCamera(new FreeCamera('camera', Vector3.Zero(), scene), Vector3.FromArray(photo.at), photo);
    Crowd.of(scene).usePoses(cast.table);

    const figures = new Map<string, Mesh>();
    let triangles = 0;
    for (const { id, clip = 'idle', phase = 0, at, turn = 0 } of photo.people) {
        const figure = figures.get(id) ?? createFigure(cast, id, scene);
        figures.set(id, figure);
        const rig = new PersonRig(id, scene);
        rig.position.fromArray(at);
        rig.rotation.y = radians(turn);
        const instance = figure.createInstance(id);
        instance.parent = rig;
        instance.alwaysSelectAsActiveMesh = true;
        rig.bindMesh(instance);
        const { moves } = cast.figures.find((one) => one.id === id)!;
        const { first, count } = cast.table.clips.find((one) => one.name === clip && one.moves === moves)!;
        rig.showRow(first + phase * (count - 1));
        triangles += figure.getTotalIndices() / 3;
    }
    await Promise.all((photo.things ?? []).map(({ id, at, turn }) => drawModel(id, place(at, turn), scene)));
    await scene.whenReadyAsync();
    for (let i = 0; i < 3; i++) scene.render();
    return triangles;
};

Object.assign(window, { shoot });
