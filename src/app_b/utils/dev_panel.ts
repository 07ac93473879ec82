import { SchoolScene } from 'app_b/constant/scene_data';
import { PointerHook } from 'zu_common/ui/pointerhook';
import { reach } from 'zu_utils/util/reach';

/**
 * Tap sequence that opens the panel: the upper left and upper right corner of the screen alternately, five times each.
 */
const OPENING = '1313131313';

let isMeasured = false;

/** Shows or hides the developer panel with rendering statistics of the GUI and the school. */
export function togglePanel(isShown = true) {
    if (!isShown) {
        reach('zu_common/control_panel/main')?.ControlPanel.hidden();
        return;
    }
    if (!isMeasured && SchoolScene.sceneStruct)
        reach('zu_common/control_panel/babylon_control_panel/main')?.BABYLONControlPanel.Init(SchoolScene.sceneStruct);
    isMeasured = true;
    reach('zu_common/control_panel/index')?.initControlPanel();
}

/** Opens the panel after the tap sequence, since phones have no browser console. */
export function listenForPanel() {
    PointerHook.addHook({ hcode: OPENING, hactive: togglePanel, hquit: () => togglePanel(false) });
    globalThis.addEventListener?.('pointerdown', ({ clientX, clientY }) =>
        PointerHook.downFire(clientX / innerWidth, clientY / innerHeight),
    );
}
