import type { Element } from 'zu_gui/engine/element';
import { EventTypes, type GuiEvent } from 'zu_gui/engine/event_base';
import { paintAttach, paintDetach, requestFlush } from 'zu_gui/widget/flush';
import { NodeType, VNode } from 'zu_gui/widget/node';
import { setOneStyle } from 'zu_gui/widget/patch';
import { getRealNode } from 'zu_gui/widget/real_node';
import { type Data, factory, type Widget } from 'zu_gui/widget/widget';
import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';
import { createHandlerList } from 'zu_utils/util/event';
import { reportFailure } from 'zu_utils/util/failure';
import { ScreenGroup } from './group';
import { setLogContainer } from './log';
import { PointerRoot } from './pointer_root';
import { ReactionTime } from './reaction_time';
import { PausedAnims, playScreenAnim, type ScreenAnim, totalTime } from './screen_anim';

const MODULE = 'zu_gui/root/root';

/** A widget that is opened by its name, not placed by a template. */
export type Screen = Widget & { openAnim?: ScreenAnim; closeAnim?: ScreenAnim };
type Place = { group: ScreenGroup; node: VNode };

const callbacks = ['ok', 'cancel', 'process'] as const;

/** Holds all screens in their groups. A screen usually hides the one below. */
export class ScreenStack extends PointerRoot {
    groupMap = new Map<string, ScreenGroup>();
    groupsList: ScreenGroup[] = [];
    _lastNoAlphaGroup = 'cover';
    _lastNoAlphaGroupIndex = 0;
    curShowNoAlphaGroupIndex = -1;
    curShowVNode?: VNode;

    listenerList = createHandlerList();

    /** Closed screens that are kept for reuse, by name. */
    widgetCache = new Map<string, Screen>();

    private paused = new PausedAnims();
    private reactionTime = new ReactionTime();
    /** Nodes of screens whose closing animation is running. They count neither as covering nor as covered. */
    private closing = new Set<VNode>();

    get animMap() {
        return this.paused.map;
    }

    mount(element: Element) {
        const place = new VNode({ tag: 'div' }, undefined, 0);
        place.realNode = element;
        this.parentNode = place;
    }

    // ---- groups

    override firstPaint() {
        super.firstPaint();
        const { children } = this.tree!;
        for (const node of Array.isArray(children) ? children : children ? [children] : []) this.addGroup(node);
        this.setLastNoAlphaGroupIndex();
        this.vdocument.addCapEventListener(EventTypes.down, this.refuseEarlyPress);
    }

    private refuseEarlyPress = (event: GuiEvent) => {
        if (this.reactionTime.isTooEarly(event, this.vdocument.eventMgr.pickResult(event)))
            event.stopPropagation = true;
    };

    addGroup(node: VNode) {
        const name = node.desc?.attrs?.group;
        if (!name) return;
        if (this.groupMap.has(name)) throw new Error(`root中的group重复， group: ${name}`);
        const group = new ScreenGroup(name, node, this.groupsList.length);
        this.groupMap.set(name, group);
        this.groupsList.push(group);
        this.changeVisibleGroup(group, false);
        if (name === 'log') setLogContainer(group.el);
    }

    /** Name of the highest group whose screens hide what is below. */
    set lastNoAlphaGroup(name: string) {
        this._lastNoAlphaGroup = name;
        if (this.groupsList.length) this.setLastNoAlphaGroupIndex();
    }

    setLastNoAlphaGroupIndex() {
        const index = this.findGroupIndex(this._lastNoAlphaGroup);
        if (index >= 0) this._lastNoAlphaGroupIndex = index;
        else if (ZUSYS.Log.cc.warn(MODULE)) {
            ZUSYS.Log.log('setLastNoAlphaGroupIndex fail, lastNoAlphaGroup is not exist: ', this._lastNoAlphaGroup);
        }
    }

    findGroupIndex(name: string) {
        return this.groupMap.get(name)?.index ?? -1;
    }

    changeVisibleGroup(group: ScreenGroup, visible?: boolean) {
        if (visible === false) group.disVisibleCall();
        else group.visibleCall();
    }

    show = (name = 'main', visible?: boolean) => {
        const group = this.groupMap.get(name);
        if (group) this.changeVisibleGroup(group, visible);
    };

    // ---- opening

    build(name: string, props?: Data): Screen | undefined {
        const screen = factory(name, this.painter);
        if (!screen) return undefined;
        try {
            if (props) screen.setProps(props, screen.props);
            screen.create();
        } catch (error) {
            screen.forelet?.removeWidget(screen);
            throw error;
        }
        return screen;
    }

    /**
     * Returns undefined if the name is unknown, if the screen or its elements can't be created, or if the screen has
     * already been removed because it closed itself. All but the last are reported as errors.
     */
    open(name: string, props?: Data): Screen | undefined {
        const kept = this.widgetCache.get(name);
        this.widgetCache.delete(name);
        let screen = kept;
        try {
            screen ??= this.build(name, props);
            if (!screen) throw new Error(`open fail, widget is not exist!, name:${name}`);
            this.add(screen, kept && props);
        } catch (error) {
            reportFailure(MODULE, error);
        }
        return screen?.parentNode ? screen : undefined;
    }

    /** Returns the group that the configuration of a screen names, or "main" if there is no such group. */
    private groupOf(screen: Screen): ScreenGroup {
        return this.groupMap.get(screen.getConfig()?.group) ?? this.groupMap.get('main')!;
    }

    add = (screen: Screen, props?: Data) => {
        const group = this.groupOf(screen);
        if (props) screen.setProps(props, screen.props);
        const node = new VNode({ tag: screen.name, attrs: {} }, undefined, NodeType.Widget);
        Object.assign(node, { link: screen, widget: this, parent: group.vnode, offset: group.screens.length });
        screen.parentNode = node;
        group.screens.push(node);
        const start = now();
        this.children.push(screen);
        try {
            if (screen.tree) this.reattach(screen, group);
            screen.paint();
        } catch (error) {
            reportFailure(MODULE, error);
        }
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(`open:${screen.name}:${now() - start}`);
        if (!screen.tree) {
            this.remove(screen);
            return;
        }
        paintAttach(screen);
        // The screen may have closed itself while it was painted.
        if (!screen.parentNode || this.closing.has(node)) return;
        if (this.isOpaque(group) && group.index >= this.curShowNoAlphaGroupIndex) this.setTop(group, node);
        this.showNode(group, node);
        this.vdocument.calc();
        const covered = this.findBack(group, node);
        const hideCovered = () =>
            covered && this.isCovered(covered.node) && this.hideWidget(covered.group, covered.node);
        const element = getRealNode(screen.tree);
        if (screen.openAnim && element) {
            this.forbidEvent(totalTime(screen.openAnim));
            playScreenAnim(element, screen.openAnim, hideCovered);
        } else hideCovered();
        this.listenerList({ type: 'add', widget: screen, group });
    };

    /** Attaches the elements of a cached screen again. */
    private reattach({ tree, parentNode }: Screen, group: ScreenGroup) {
        tree!.parent = parentNode;
        group.el.appendChild(getRealNode(tree)!);
    }

    /**
     * Whether the screen at this node is still covered. It may have been uncovered or closed during the opening
     * animation of the screen above.
     */
    private isCovered(node: VNode) {
        return node !== this.curShowVNode && node.link?.parentNode === node && !this.closing.has(node);
    }

    private isOpaque(group: ScreenGroup) {
        return group.index <= this._lastNoAlphaGroupIndex;
    }

    private setTop(group: ScreenGroup | undefined, node?: VNode) {
        this.curShowNoAlphaGroupIndex = group?.index ?? -1;
        this.curShowVNode = node;
    }

    // ---- covering

    /** Returns the screen that is covered by the one at this node. */
    findBack(group: ScreenGroup, node: VNode): Place | undefined {
        if (!this.isOpaque(group)) return undefined;
        const lastOf = (nodes: VNode[]) => nodes.filter((one) => !this.closing.has(one)).at(-1);
        const before = lastOf(group.screens.slice(0, group.screens.indexOf(node)));
        if (before) return { group, node: before };
        for (let index = group.index - 1; index >= 0; index--) {
            const lower = this.groupsList[index];
            const last = lastOf(lower.screens);
            if (last) return { group: lower, node: last };
        }
        return undefined;
    }

    showNode(group: ScreenGroup, node: VNode) {
        this.changeVisibleGroup(group, true);
        const element = getRealNode(node);
        if (!element) return;
        setOneStyle(element, 'visibility', true);
        this.paused.resume(element);
        // Guides accept presses immediately: the player needs no time to look at the screen first.
        if (!node.link?.getConfig()?.isGuide) this.reactionTime.show(element);
    }

    hideWidget(group: ScreenGroup, node: VNode) {
        if (!node.link?.getConfig()?.noHidden) this.hideNode(group, node);
    }

    hideNode(group: ScreenGroup, node: VNode) {
        const element = getRealNode(node);
        if (!element) return;
        setOneStyle(element, 'visibility', false);
        this.paused.pause(element);
        this.reactionTime.hide(element);
        if (group.screens.length === 1) this.changeVisibleGroup(group, false);
    }

    // ---- closing

    close = (screen: Screen) => {
        for (const name of callbacks) {
            screen[name] = null;
            screen[`$${name}`] = null;
        }
        const node = screen.parentNode;
        const group = this.groupOf(screen);
        if (!node || !group.screens.includes(node) || this.closing.has(node)) return;
        if (node === this.curShowVNode) this.uncover(group, node);
        const element = getRealNode(screen.tree);
        if (screen.closeAnim && element) {
            this.closing.add(node);
            this.forbidEvent(totalTime(screen.closeAnim));
            playScreenAnim(element, screen.closeAnim, () => this.remove(screen));
        } else this.remove(screen);
    };

    private uncover(group: ScreenGroup, node: VNode) {
        const covered = this.findBack(group, node);
        if (covered) this.showNode(covered.group, covered.node);
        this.setTop(covered?.group, covered?.node);
    }

    remove(screen: Screen) {
        const node = screen.parentNode;
        const group = this.groupOf(screen);
        const at = node ? group.screens.indexOf(node) : -1;
        // A screen that closed itself while it was painted has already been removed.
        if (!node || at < 0) return;
        group.screens.splice(at, 1);
        group.screens.forEach((one, index) => {
            one.offset = index;
        });
        const element = getRealNode(node);
        if (element) {
            this.paused.forget(element);
            this.reactionTime.hide(element);
        }
        this.closing.delete(node);
        if (element && screen.getConfig()?.isCached) this.keep(screen, element);
        else this.painter!.removeNode(node);
        screen.parentNode = null;
        this.listenerList({ type: 'remove', widget: screen, group });
        if (!group.screens.length) this.changeVisibleGroup(group, false);
    }

    /** Removes the elements from the tree without destroying them. `open` attaches them again. */
    private keep(screen: Screen, element: Element) {
        element.delete();
        paintDetach(screen);
        requestFlush();
        this.children.splice(this.children.indexOf(screen), 1);
        this.widgetCache.set(screen.name, screen);
    }
}
