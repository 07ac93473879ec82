/*
 * Feeds a scene's rendering figures to the control panel and offers buttons that switch parts of
 * the rendering off. `Init` registers one `record` object with the panel, and an observer refills
 * that same object after a rendered frame while the panel is active. The buttons work on the scene
 * directly until it is disposed.
 */
import { SceneInstrumentation } from '@babylonjs/core/Instrumentation/sceneInstrumentation';
import type { Scene } from '@babylonjs/core/scene';
import { ControlPanel } from '../main';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'zu_common/control_panel/babylon_control_panel/main': typeof import('zu_common/control_panel/babylon_control_panel/main');
    }
}

const TAB = 'Rendering';

/**
 * These must be names of boolean properties of `SceneInstrumentation`, since `measure` assigns to
 * them by name.
 */
const captures = [
    'captureRenderTime',
    'captureCameraRenderTime',
    'captureActiveMeshesEvaluationTime',
    'captureAnimationsTime',
    'captureParticlesRenderTime',
    'captureInterFrameTime',
] as const;

const figures: Record<string, (from: SceneInstrumentation) => number> = {
    // The counter is in milliseconds: 16 gives 62. An interval of 0 gives Infinity.
    FPS: (from) => Math.floor(1000 / from.interFrameTimeCounter.current),
    Render: (from) => from.renderTimeCounter.current,
    Evalua: (from) => from.activeMeshesEvaluationTimeCounter.current,
    Anime: (from) => from.animationsTimeCounter.current,
    Particle: (from) => from.particlesRenderTimeCounter.current,
    DrawCalls: (from) => from.drawCallsCounter.current,
};

/** Parts of the rendering that can be switched off to see what they cost. */
const switches: Record<string, (scene: Scene, isOn: boolean) => void> = {
    Evaluation(scene, isOn) {
        // While frozen, Babylon keeps drawing the meshes it last found active and skips the
        // evaluation.
        if (isOn) scene.unfreezeActiveMeshes();
        else scene.freezeActiveMeshes();
    },
    Animation(scene, isOn) {
        scene.animationsEnabled = isOn;
    },
    Particle(scene, isOn) {
        scene.particlesEnabled = isOn;
    },
    Shadow(scene, isOn) {
        scene.shadowsEnabled = isOn;
    },
    Skeleton(scene, isOn) {
        scene.skeletonsEnabled = isOn;
    },
};

/** Shows the rendering costs of a scene. They are only measured while the panel is visible. */
export const BABYLONControlPanel = {
    Init({ impl, name }: { impl: Scene; name: string }) {
        const scene = impl;
        const instruments = new SceneInstrumentation(scene);
        // The panel holds this object, so it must be changed in place and never replaced.
        const record: Record<string, number> = {};
        let [isAlive, isMeasuring] = [true, false];
        ControlPanel.registInterfacePassive(TAB, `Scene ${name}`, record);

        const measure = (isOn: boolean) => {
            isMeasuring = isOn;
            for (const capture of captures) instruments[capture] = isOn;
        };
        scene.onAfterRenderObservable.add(() => {
            // Compares on each rendered frame, so opening or closing the panel takes effect with
            // the next one, and the captures are set just when the state changes.
            if (isMeasuring !== ControlPanel.isActive) measure(ControlPanel.isActive);
            if (!isMeasuring) return;
            for (const key in figures) record[key] = figures[key](instruments);
            ControlPanel.update();
        });
        scene.onDisposeObservable.add(() => {
            // Stops the buttons from touching the disposed scene; they stay registered in the
            // panel.
            isAlive = false;
            for (const key in figures) delete record[key];
            ControlPanel.update();
        });

        const names = Object.keys(switches);
        const actions = names.map((key) => {
            // Each action has its own state, which starts as on and isn't read from the scene. The
            // first click therefore switches the part off, whatever its setting was.
            let isOn = true;
            return () => {
                if (!isAlive) return;
                isOn = !isOn;
                switches[key](scene, isOn);
            };
        });
        // Names and actions are matched by position, so both come from the same key list.
        ControlPanel.registFunctions(TAB, `Scene ${name} Act`, names, actions);
    },
};
