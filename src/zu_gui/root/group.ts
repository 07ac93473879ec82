/*
 * Shows or hides a whole layer by setting `display` on its element, and gives access to the
 * children of its node as one array that is stored back, so callers can push to it or splice it
 * directly.
 */
import type { Element } from 'zu_gui/engine/element';
import type { VNode } from 'zu_gui/widget/node';
import type { Widget } from 'zu_gui/widget/widget';

/** One layer of screens. */
export class ScreenGroup {
    widgets: Widget[] = [];
    /**
     * Starts at 1, so a first `disVisibleCall` takes effect and a first `visibleCall` returns
     * early.
     */
    visible = 1;
    container: Element;

    constructor(
        public name: string,
        public vnode: VNode,
        public index: number,
        public el = vnode.realNode!,
    ) {
        this.container = el;
    }

    private display(value: 'flex' | 'none', visible: number) {
        if (this.visible === visible) return;
        this.visible = visible;
        this.el.display = value;
    }

    visibleCall() {
        this.display('flex', 1);
    }

    disVisibleCall() {
        this.display('none', 0);
    }

    /** Nodes of the screens in this group, oldest first. */
    get screens(): VNode[] {
        const { vnode } = this;
        if (!Array.isArray(vnode.children)) vnode.children = vnode.children ? [vnode.children] : [];
        return vnode.children;
    }
}
