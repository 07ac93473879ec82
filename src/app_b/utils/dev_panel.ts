import { SchoolScene } from 'app_b/constant/scene_data';
import { PointerHook } from 'zu_common/ui/pointerhook';
import { reach } from 'zu_utils/util/reach';

// Reached, not imported: the panel's modules run only for those who open it.
const openPanel = reach('zu_common/control_panel/index', 'initControlPanel');
const hidePanel = reach('zu_common/control_panel/main', 'ControlPanel.hidden');
const measureScene = reach('zu_common/control_panel/babylon_control_panel/main', 'BABYLONControlPanel.Init');

/** Corner, corner, corner ... of the upper half of the screen. */
const OPENING = '1313131313';

let isMeasured = false;

/** Shows the developer panel with the figures of the GUI and the school, or hides it. */
export function togglePanel(isShown = true) {
    if (!isShown) {
        hidePanel();
        return;
    }
    if (!isMeasured && SchoolScene.sceneStruct) measureScene(SchoolScene.sceneStruct);
    isMeasured = true;
    openPanel();
}

/** On a phone there is no console: taps on the right places open the panel. */
export function listenForPanel() {
    PointerHook.addHook({ hcode: OPENING, hactive: togglePanel, hquit: () => togglePanel(false) });
    globalThis.addEventListener?.('pointerdown', ({ clientX, clientY }) =>
        PointerHook.downFire(clientX / innerWidth, clientY / innerHeight),
    );
}
