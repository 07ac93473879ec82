import type * as Labels from 'zu_common/mix_render/mix_gui_babylon';
import type { Root } from 'zu_gui/root/root';
import type * as Widgets from 'zu_gui/widget/widget';
import { behind, type Code } from './code';
import { game } from './game';

type Realm = typeof globalThis & { cacheMap: Map<string, unknown> };

const isOfScreen = /\.(cfg|wcss)$/;

/** Removes a package's templates, styles and widget configuration from the caches, so that they are loaded again. */
export const forgetScreens = (folder: string) => {
    const { cacheMap } = globalThis as Realm;
    for (const path of [...cacheMap.keys()]) {
        if (path.startsWith(folder) && isOfScreen.test(path)) cacheMap.delete(path);
    }
    for (const name of [..._$zu._modules.keys()]) {
        if (name.startsWith(folder) && name.endsWith('.tpl')) _$zu._modules.delete(name);
    }
};

/** Returns all open screens. */
export const screensOf = (root: Root) =>
    [...root.groupMap.values()].flatMap(({ screens }) => screens.map(({ link }) => link!));

const isWidget = (owner: unknown): owner is typeof Widgets.Widget => {
    const { Widget: base } = game<typeof Widgets>('zu_gui/widget/widget');
    return (owner as typeof Widgets.Widget).prototype instanceof base;
};

/**
 * Whether a change can affect what screens show: it belongs to a widget, or to no class. Other classes, such as
 * systems, run without a repaint.
 */
export const concernsScreens = (owner: unknown) => owner === undefined || isWidget(owner);

const createMethods = ['create', 'firstPaint', 'attach', 'setProps', 'setState'];
const ownCall = /\bthis\.(\w+)\(/g;

/** Whether a function runs while a widget is created. Other functions run later, for example after a tap. */
export const runsOnCreate = ({ prototype }: { prototype: object }, change: Code) => {
    const names = new Set(createMethods);
    for (const name of names) {
        const code = (prototype as Record<string, Code | undefined>)[name];
        for (const [, called] of String(code && behind(code)).matchAll(ownCall)) names.add(called);
    }
    return names.has(change.name);
};

/**
 * Whether a repaint has applied the change. A repaint creates the widgets on open screens again, but not the screens
 * themselves.
 */
export const isRefreshedByRepaint = (root: Root) => (owner: unknown, change: unknown) =>
    isWidget(owner) &&
    !(runsOnCreate(owner, change as Code) && screensOf(root).some((screen) => screen instanceof owner));

const LOADING = 'app_a-widget-loading-client-loading';

/** Whether the game is still starting. False once the start has failed: an edit may fix that. */
export const isStarting = (root?: Root) => {
    if (document.querySelector('.notice')) return false;
    const screens = root ? screensOf(root) : [];
    const loading = screens.find((screen) => screen?.name === LOADING);
    return !screens.length || (loading !== undefined && !(loading.props as { failure?: string }).failure);
};

/** Repaints all open screens. The widgets on them are created again. */
export const paintScreens = (root: Root) => {
    for (const group of root.groupMap.values()) {
        for (const node of group.screens) {
            node.link?.paint(true);
            // Screens that are covered by another one aren't drawn.
            const isCovered = group.index <= root._lastNoAlphaGroupIndex && node !== root.curShowVNode;
            if (isCovered) root.hideWidget(group, node);
        }
    }
};

/** Repaints the labels in the school. They keep their places in the atlas. */
export const paintLabels = () => {
    const { atlas } = game<typeof Labels>('zu_common/mix_render/mix_gui_babylon').MixGUIBabylon;
    for (const frame of atlas?.widgets ?? []) for (const label of frame.children) label.paint(true);
};
