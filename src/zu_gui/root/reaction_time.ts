import type { Element } from 'zu_gui/engine/element';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { now } from 'zu_utils/lang/time';
import { getGlobal } from 'zu_utils/util/frame_mgr';

/** No player can see a new screen and press something on it in less time. */
const REACTION_TIME_MS = 300;

/** Detects presses that were meant for what was visible before a screen appeared. */
export class ReactionTime {
    private readonly visibleSince = new WeakMap<Element, number>();

    /** Called when a screen becomes visible. The reaction time begins at the end of the frame that draws the screen. */
    show(screen: Element) {
        if (this.visibleSince.has(screen)) return;
        this.visibleSince.set(screen, Number.POSITIVE_INFINITY);
        getGlobal().setAfter(() => {
            if (this.visibleSince.has(screen)) this.visibleSince.set(screen, now());
        });
    }

    hide(screen: Element) {
        this.visibleSince.delete(screen);
    }

    isTooEarly({ timeNow }: GuiEvent, pressed?: Element) {
        for (let at = pressed; at; at = at.parentNode) {
            const since = this.visibleSince.get(at);
            if (since !== undefined) return timeNow < since + REACTION_TIME_MS;
        }
        return false;
    }
}
