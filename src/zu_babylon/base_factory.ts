/*
 * Creates the engines and scenes for 3D and for the GUI. The 3D pair comes from the project's own
 * classes, the GUI pair from Babylon's stock ones, and both engines are created with WebGL 2
 * disabled.
 */
import { Engine as StockEngine } from '@babylonjs/core/Engines/engine';
import { Scene as StockScene } from '@babylonjs/core/scene';
import { ResTab } from 'zu_utils/res/res_mgr';
import { Engine } from './render3d/engine';
import { Scene } from './render3d/scene';

const WEBGL_1 = { disableWebGL2Support: true };
const LOAD_TIMEOUT_MS = 5000;

/** Creates the game's 3D engine. The GUI draws into the same WebGL context. */
export const FactoryEngine = (canvas: HTMLCanvasElement): Engine => {
    const files = new ResTab();
    files.timeout = LOAD_TIMEOUT_MS;
    Engine.prepare(files);
    const { width, height } = canvas;
    const engine = new Engine(canvas, false, WEBGL_1, false);
    engine.setSize(width, height);
    // With this flag Babylon does not restore its resources after a lost WebGL context, which
    // saves the memory for their copies.
    engine.doNotHandleContextLost = true;
    engine.enableOfflineSupport = true;
    engine.disableManifestCheck = true;
    return engine;
};

export const FactoryEngineOnlyGUI = (canvas: HTMLCanvasElement): StockEngine =>
    new StockEngine(canvas, false, WEBGL_1, false);

export const FactoryScene3D = (engine: Engine): Scene => new Scene(engine);

export const FactorySceneGUI = (engine: StockEngine): StockScene => new StockScene(engine);
