import type { Element } from 'zu_gui/engine/element';
import { EventTypes, type GuiEvent } from 'zu_gui/engine/event_base';
import { paintAttach } from 'zu_gui/widget/flush';
import { Forelet } from 'zu_gui/widget/forelet';
import { NodeType, VNode } from 'zu_gui/widget/node';
import { setOneStyle } from 'zu_gui/widget/patch';
import { getRealNode } from 'zu_gui/widget/real_node';
import { type Data, factory, type Widget } from 'zu_gui/widget/widget';
import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';
import { createHandlerList } from 'zu_utils/util/event';
import { reportFailure } from 'zu_utils/util/failure';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { set } from 'zu_utils/util/task_mgr';
import { TaskType } from 'zu_utils/util/task_pool';
import type { FormatEvent } from './format_event';
import { ScreenGroup } from './group';
import { setLogContainer } from './log';
import { PointerRoot } from './pointer_root';
import { PausedAnims, playScreenAnim, type ScreenAnim, totalTime } from './screen_anim';

export * from './log';

const MODULE = 'zu_gui/root/root';
const LINK_PRIORITY = 1000;

export const forelet = new Forelet();
export const cfg = { width: 750, height: 1334, wscale: 0, hscale: 0.25, full: false };
export const rootScale = 1;
export const rootX = 0;
export const rootY = 0;
export const rootWidth = 0;
export const rootHeight = 0;
export const oldHeight = 0;
export const keyBoardHeight = 0;

/** A widget that was opened by its name. */
export type Screen = Widget & { openAnim?: ScreenAnim; closeAnim?: ScreenAnim };
type Answer = ((result?: Data) => void) | null;
type Close = (screen: Screen) => void;

/** What "back" does: closes and cancels, the same and goes further back, nothing, or what the opener says. */
export type BackType = 'cancel' | 'next' | 'force' | ((screen: Screen) => void) | number;

export interface BackEntry {
    widget: Screen;
    callback?: Close;
}

/** Whom a pop-up answers, who follows what it does, and how "back" leaves it. */
export type Answers = [ok?: Answer, cancel?: Answer, process?: Answer, backType?: BackType];
const spread = ([ok, cancel, process, backType]: Answers) => [ok, cancel, process, backType] as const;

export type Rect = [left: number, top: number, right: number, bottom: number];
type Place = { group: ScreenGroup; node: VNode };

const callbacks = ['ok', 'cancel', 'process'] as const;

/** Holds all screens in their groups, and knows which covers which and where "back" leads. */
export class Root extends PointerRoot {
    groupMap = new Map<string, ScreenGroup>();
    groupsList: ScreenGroup[] = [];
    _lastNoAlphaGroup = 'cover';
    _lastNoAlphaGroupIndex = 0;
    curShowNoAlphaGroupIndex = -1;
    curShowVNode?: VNode;

    backList: BackEntry[] = [];
    routerList: { name: string; props: Data }[] = [];
    routerRecord = true;
    listenerList = createHandlerList();

    forbidBack = false;
    preventScroll = false;
    forbidEventTime = 0;
    allowEventRect: Rect = [0, 0, 0, 0];

    eventFormat?: FormatEvent;
    canvas?: HTMLCanvasElement;
    private paused = new PausedAnims();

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
        for (const kind of [EventTypes.down, EventTypes.up, EventTypes.move]) {
            this.vdocument.addCapEventListener(kind, this.blockInput);
        }
    }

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

    /** The highest group whose screens cover what lies below. */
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
        if (props) screen.setProps(props, screen.props);
        screen.create();
        return screen;
    }

    /** A name that nobody declared opens nothing, and the game goes on. */
    open(name: string, props?: Data): Screen | undefined {
        const screen = this.build(name, props);
        if (screen) this.add(screen);
        else reportFailure(MODULE, new Error(`open fail, widget is not exist!, name:${name}`));
        return screen;
    }

    popNew(name: string, props?: Data, ...answers: Answers): BackEntry | undefined {
        const screen = this.open(name, props);
        return screen && this.pop(screen, ...spread(answers), props);
    }

    openTip(...opening: Parameters<Root['popNew']>) {
        return this.popNew(...opening);
    }

    /** A group that this root lacks is the main one. */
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
        screen.paint();
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(`open:${screen.name}:${now() - start}`);
        this.children.push(screen);
        paintAttach(screen);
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

    /** While a screen comes in the one below may have come back, or gone. */
    private isCovered(node: VNode) {
        return node !== this.curShowVNode && node.link?.parentNode === node;
    }

    private isOpaque(group: ScreenGroup) {
        return group.index <= this._lastNoAlphaGroupIndex;
    }

    private setTop(group: ScreenGroup | undefined, node?: VNode) {
        this.curShowNoAlphaGroupIndex = group?.index ?? -1;
        this.curShowVNode = node;
    }

    // ---- covering

    /** The screen that the one at this node covers. */
    findBack(group: ScreenGroup, node: VNode): Place | undefined {
        if (!this.isOpaque(group)) return undefined;
        const before = group.screens[group.screens.indexOf(node) - 1];
        if (before) return { group, node: before };
        for (let index = group.index - 1; index >= 0; index--) {
            const lower = this.groupsList[index];
            const last = lower.screens.at(-1);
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
    }

    hideWidget(group: ScreenGroup, node: VNode) {
        if (!node.link?.getConfig()?.noHidden) this.hideNode(group, node);
    }

    hideNode(group: ScreenGroup, node: VNode) {
        const element = getRealNode(node);
        if (!element) return;
        setOneStyle(element, 'visibility', false);
        this.paused.pause(element);
        if (group.screens.length === 1) this.changeVisibleGroup(group, false);
    }

    // ---- closing

    close = (screen: Screen) => {
        for (const name of callbacks) {
            screen[name] = null;
            screen[`$${name}`] = null;
        }
        const node = screen.parentNode;
        if (node && node === this.curShowVNode) this.uncover(this.groupOf(screen), node);
        const element = getRealNode(screen.tree);
        if (screen.closeAnim && element) {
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
        if (!node) return;
        const group = this.groupOf(screen);
        const element = getRealNode(node);
        if (element) this.paused.forget(element);
        this.painter!.removeNode(node);
        group.screens.splice(group.screens.indexOf(node), 1);
        group.screens.forEach((one, index) => {
            one.offset = index;
        });
        screen.parentNode = null;
        this.listenerList({ type: 'remove', widget: screen, group });
        if (!group.screens.length) this.changeVisibleGroup(group, false);
    }

    // ---- pop-ups

    /** Makes a pop-up of an open screen: it closes itself with `ok` or `cancel`, and then the opener hears of it. */
    pop(screen: Screen, ok?: Answer, cancel?: Answer, process?: Answer, backType?: BackType, props?: Data): BackEntry {
        const entry: BackEntry = { widget: screen, callback: this.backClose };
        const closing = (answer?: Answer) => (result?: Data) => {
            entry.callback!(screen);
            answer?.(result);
        };
        this.backList.push({ widget: screen, callback: this.backActionOf(backType, closing(cancel)) });
        const isSilent = props?.zu_norouter === true || this.routerList.some((one) => one.props?.zu_norouter === true);
        this.routerList.push({ name: screen.name, props: isSilent ? { zu_norouter: true } : props });
        this.routerListSerialize();
        screen.ok = closing(ok);
        screen.$ok = screen.ok;
        screen.cancel = closing(cancel);
        screen.$cancel = screen.cancel;
        screen.process = process;
        screen.$process = process;
        return entry;
    }

    private backActionOf(backType: BackType | undefined, cancel: (result: string) => void): Close | undefined {
        if (typeof backType === 'function') return backType;
        if (backType === 'force') return undefined;
        return () => {
            cancel('back');
            if (backType === 'next') this.backCall();
        };
    }

    backClose = (screen: Screen) => {
        const index = this.backList.map((entry) => entry.widget).lastIndexOf(screen);
        if (index >= 0) {
            this.backList.splice(index, 1);
            this.routerList.pop();
            this.routerListSerialize();
        }
        this.close(screen);
    };

    /** One step back; gives how many are left. A pop-up that doesn't close stays the last of them. */
    backCall = (): number => {
        const entry = this.backList.at(-1);
        entry?.callback?.(entry.widget);
        return this.backList.length;
    };

    /** Goes back until a screen stays. */
    closeBack = (): number => {
        let before: number;
        do {
            before = this.backList.length;
            this.backCall();
        } while (this.backList.length && this.backList.length < before);
        return this.backList.length;
    };

    routerListSerialize() {}

    /** Opens a further pop-up that closes with the first, once there is time for it. */
    popLink = (first: BackEntry, name: string, props?: Data, ...answers: Answers) => {
        const open = () => {
            if (!first.widget.parentNode) return;
            const screen = this.open(name, props);
            if (!screen) return;
            if (!first.widget.parentNode) {
                this.close(screen);
                return;
            }
            this.linkClose(first, this.pop(screen, ...spread(answers), props));
        };
        getGlobal().setAfter(() => set(open, [], LINK_PRIORITY, TaskType.SYNC));
    };

    linkClose = (first: BackEntry, second: BackEntry) => {
        const [closeFirst, closeSecond] = [first.callback!, second.callback!];
        const closeBoth = () => {
            closeSecond(second.widget);
            closeFirst(first.widget);
        };
        first.callback = closeBoth;
        second.callback = closeBoth;
    };

    // ---- input block

    /** Takes no pointers for so long, but for those inside the rectangle: the first of them ends the block. */
    forbidEvent = (milliseconds?: number, rect?: Rect) => {
        this.forbidEventTime = milliseconds ? now() + milliseconds : 0;
        this.allowEventRect = rect ? [...rect] : [0, 0, 0, 0];
    };

    private blockInput = (event: GuiEvent) => {
        if (this.forbidEventTime <= 0) return;
        const [left, top, right, bottom] = this.allowEventRect;
        const isAllowed = event.x > left && event.x < right && event.y > top && event.y < bottom;
        if (now() < this.forbidEventTime && !isAllowed) event.stopPropagation = true;
        else this.forbidEventTime = 0;
    };
}
