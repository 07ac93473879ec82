/*
 * Renders one photo of models on a canvas in the browser and returns how much was drawn. `shoot`
 * starts a new engine, loads the files of each distinct model, gathers the places of equal meshes
 * in `kinds`, and draws each kind with a single mesh. Light and shadows are set up around the
 * target before the frames are rendered. For a cutout, `fitCamera` then adjusts the view to the
 * finished meshes.
 */
import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { Engine } from '@babylonjs/core/Engines/engine';
import { RenderTargetTexture } from '@babylonjs/core/Materials/Textures/renderTargetTexture';
import { Color4 } from '@babylonjs/core/Maths/math.color';
import { Matrix, Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { Scene } from '@babylonjs/core/scene';
import { SchoolLight } from 'zu_babylon/look/light';
import { draw, pointCamera, radians } from './draw';
import { type Drawn, readModel } from './read';
import type { Counted, Photo, Thing } from './shoot';

/** Moves and scales the view so that the meshes just fit. */
function fitCamera(camera: FreeCamera, meshes: Mesh[], { width, height }: Photo): void {
    // Forces a new matrix, since `pointCamera` has just moved the camera and a cached one could be
    // outdated.
    const view = camera.getViewMatrix(true);
    const low = new Vector3(Infinity, Infinity, Infinity);
    const high = low.negate();
    for (const mesh of meshes) {
        const positions = mesh.getVerticesData('position')!;
        for (const place of mesh.thinInstanceGetWorldMatrices()) {
            const toView = place.multiply(view);
            for (let i = 0; i < positions.length; i += 3) {
                const seen = Vector3.TransformCoordinates(Vector3.FromArray(positions, i), toView);
                low.minimizeInPlace(seen);
                high.maximizeInPlace(seen);
            }
        }
    }
    // Half the height that fits both directions, plus 4 percent of margin. Meshes 6 wide and 2
    // high in a picture of 800 x 400 need max(1, 3 * 0.5) = 1.5, so 1.56 with the margin, and 3.12
    // to each side.
    const half = 1.04 * Math.max((high.y - low.y) / 2, ((high.x - low.x) / 2) * (height / width));
    const [x, y] = [(low.x + high.x) / 2, (low.y + high.y) / 2];
    [camera.orthoTop, camera.orthoBottom] = [y + half, y - half];
    [camera.orthoLeft, camera.orthoRight] = [x - (half * width) / height, x + (half * width) / height];
}

let current: Engine | undefined;

async function shoot(photo: Photo): Promise<Counted> {
    document.querySelector('canvas')?.remove();
    const canvas = document.body.appendChild(document.createElement('canvas'));
    [canvas.width, canvas.height] = [photo.width, photo.height];
    // Browsers allow only a limited number of WebGL contexts, so the engine of the previous photo
    // is released first.
    current?.dispose();
    // Keeping the drawing buffer lets the picture be read from the canvas after the frame has
    // ended.
    const engine = new Engine(canvas, true, { disableWebGL2Support: true, preserveDrawingBuffer: true });
    current = engine;
    const scene = new Scene(engine);
    scene.clearColor = photo.cutout ? new Color4(0, 0, 0, 0) : Color4.FromHexString(photo.background ?? '#9BD85CFF');
    const light = new SchoolLight(scene);
    light.night = photo.night ?? 0;
    const camera = new FreeCamera('camera', Vector3.Zero(), scene);
    const target = new Vector3(photo.at[0], 0, photo.at[1]);
    pointCamera(camera, target, photo);

    const kinds = new Map<string, { drawn: Drawn; places: Matrix[] }>();
    // Things with the same model and the same moments need the same meshes, so their files are
    // fetched and read once.
    const keyOf = ({ id, moments = [] }: Thing) => [id, ...moments].join();
    for (const key of new Set(photo.things.map(keyOf))) {
        const things = photo.things.filter((thing) => keyOf(thing) === key);
        const [{ id, moments }] = things;
        const [gltf, buffer] = await Promise.all([
            fetch(`/files/${id}.gltf`).then((answer) => answer.json()),
            fetch(`/files/${id}.mesh.bin`).then((answer) => answer.arrayBuffer()),
        ]);
        readModel(gltf, new DataView(buffer), moments).forEach((drawn, i) => {
            // Meshes with the same `sharedAs` are merged even across models: the first one is
            // drawn, and the others only add their places.
            const source = drawn.sharedAs ?? `${key}#${i}`;
            const kind = kinds.get(source) ?? { drawn, places: [] };
            kinds.set(source, kind);
            for (const { at, turn = 0, scale = [1, 1, 1] } of things) {
                const place = Matrix.Compose(
                    Vector3.FromArray(scale),
                    Quaternion.RotationYawPitchRoll(radians(turn), 0, 0),
                    Vector3.FromArray(at),
                );
                // Babylon applies the left matrix first: the place within the model, then the
                // place of the model in the photo.
                kind.places.push(...drawn.places.map((own) => own.multiply(place)));
            }
        });
    }

    const shadows = light.castShadows(photo.shadowMap ?? 1024, photo.depth ?? 65);
    // The sun stands 60 units from the target, and the depth range is centred on that distance: a
    // depth of 65 reaches from 27.5 to 92.5. The automatic fitting is off so that it can't replace
    // these values.
    light.sun.position = target.subtract(light.sun.direction.scale(60));
    light.sun.autoUpdateExtends = false;
    light.sun.autoCalcShadowZBounds = false;
    light.sun.shadowFrustumSize = photo.size * 2.3;
    [light.sun.shadowMinZ, light.sun.shadowMaxZ] = [60 - (photo.depth ?? 65) / 2, 60 + (photo.depth ?? 65) / 2];

    let triangles = 0;
    const solid: Mesh[] = [];
    for (const { drawn, places } of kinds.values()) {
        if (photo.cutout && drawn.like !== 'BASE') continue;
        const mesh = draw(scene, drawn, places);
        solid.push(mesh);
        triangles += (drawn.indices.length / 3) * places.length;
        if (drawn.like !== 'BASE') continue;
        mesh.receiveShadows = !photo.cutout;
        if (!/^(lawn|small)/.test(drawn.name)) shadows.addShadowCaster(mesh, false);
    }
    // Nothing moves in a photo, so the shadow map is rendered only once.
    shadows.getShadowMap()!.refreshRate = RenderTargetTexture.REFRESHRATE_RENDER_ONCE;

    // Must come after the loop above, as it measures the meshes with all their places.
    if (photo.cutout) fitCamera(camera, solid, photo);
    await scene.whenReadyAsync();
    for (let i = 0; i < 3; i++) scene.render();
    const active = scene.getActiveMeshes();
    // Counts all instances of each active mesh, even those outside the picture, because Babylon
    // selects a mesh as a whole.
    const inView = active.data
        .slice(0, active.length)
        .reduce((sum, mesh) => sum + (mesh.getTotalIndices() / 3) * (mesh as Mesh).thinInstanceCount, 0);
    return { triangles, inView, calls: active.length };
}

// Names in a module aren't global, so `shoot` is put on the window for callers outside it.
Object.assign(window, { shoot });
