import { SchoolScene } from 'app_b/constant/scene_data';
import { PointerHook } from 'zu_common/ui/pointerhook';
import { reach } from 'zu_utils/util/reach';

/** Corner, corner, corner ... of the upper half of the screen. */
const OPENING = '1313131313';

let isMeasured = false;

/** Shows the developer panel with the figures of the GUI and the school, or hides it. */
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

/** On a phone there is no console: taps on the right places open the panel. */
export function listenForPanel() {
    PointerHook.addHook({ hcode: OPENING, hactive: togglePanel, hquit: () => togglePanel(false) });
    globalThis.addEventListener?.('pointerdown', ({ clientX, clientY }) =>
        PointerHook.downFire(clientX / innerWidth, clientY / innerHeight),
    );
}
