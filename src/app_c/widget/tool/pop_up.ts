import { closeWidgetAnim, closeWidgetAnimOff, DIRECTION } from 'app_a/util/public.wcss';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { findNodeByAttr } from 'zu_gui/widget/vnode';

const SLIDE_MS = 250;

/** A screen that plays an animation before it closes. Only the first attempt to close it has an effect. */
export class PopUp<Props = object, State = unknown> extends WidgetWithDefaults<Props, State> {
    /** Whether the screen is being closed. It stays open until its animation ends. */
    protected isClosing = false;
    /** Id of the element that is animated. */
    protected panelId = 'panel';

    protected get panel() {
        return findNodeByAttr(this.tree, 'id', this.panelId);
    }

    /** Returns false if the screen is being closed already. */
    protected startClosing() {
        if (this.isClosing) return false;
        this.isClosing = true;
        return true;
    }

    /** Shrinks the panel, then calls `end`, which has to close the screen. */
    protected shrinkAway(end = () => this.ok?.()) {
        if (this.startClosing()) closeWidgetAnim(this.panel, end);
    }

    /** Slides the panel down by `distance` pixels, then calls `end`, which has to close the screen. */
    protected slideAway(distance: number, end = () => this.ok?.()) {
        if (this.startClosing()) closeWidgetAnimOff(this.panel, SLIDE_MS, end, DIRECTION.negativeY, distance);
    }
}
