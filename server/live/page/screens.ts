import type * as Labels from 'zu_common/mix_render/mix_gui_babylon';
import type { Root } from 'zu_gui/root/root';
import type * as Widgets from 'zu_gui/widget/widget';
import { behind, type Code } from './code';
import { game } from './game';

type Realm = typeof globalThis & { cacheMap: Map<string, unknown> };

const isOfScreen = /\.(cfg|wcss)$/;

/** Forgets what a package's screens are made of, so that its files can come again. */
export const forgetScreens = (folder: string) => {
    const { cacheMap } = globalThis as Realm;
    for (const path of [...cacheMap.keys()]) {
        if (path.startsWith(folder) && isOfScreen.test(path)) cacheMap.delete(path);
    }
    for (const name of [..._$zu._modules.keys()]) {
        if (name.startsWith(folder) && name.endsWith('.tpl')) _$zu._modules.delete(name);
    }
};

/** All that are open. */
export const screensOf = (root: Root) =>
    [...root.groupMap.values()].flatMap(({ screens }) => screens.map(({ link }) => link!));

const isWidget = (owner: unknown): owner is typeof Widgets.Widget => {
    const { Widget: base } = game<typeof Widgets>('zu_gui/widget/widget');
    return (owner as typeof Widgets.Widget).prototype instanceof base;
};

/** Whether screens may show what has changed there. Other classes, like those of systems, do their work by themselves. */
export const concernsScreens = (owner: unknown) => owner === undefined || isWidget(owner);

const createMethods = ['create', 'firstPaint', 'attach', 'setProps', 'setState'];
const ownCall = /\bthis\.(\w+)\(/g;

/** Whether a function belongs to what a widget does when it is made. All else waits for a tap, a notice or a paint. */
export const runsOnCreate = ({ prototype }: { prototype: object }, change: Code) => {
    const names = new Set(createMethods);
    for (const name of names) {
        const code = (prototype as Record<string, Code | undefined>)[name];
        for (const [, called] of String(code && behind(code)).matchAll(ownCall)) names.add(called);
    }
    return names.has(change.name);
};

/** Whether no open widget has begun with an older form: the screens were painted anew, but they themselves are still there. */
export const isRefreshedByRepaint = (root: Root) => (owner: unknown, change: unknown) =>
    isWidget(owner) &&
    !(runsOnCreate(owner, change as Code) && screensOf(root).some((screen) => screen instanceof owner));

const LOADING = 'app_a-widget-loading-client-loading';

/** Whether the game is on its way to its first screen. One that has failed there says so, and waits for an edit. */
export const isStarting = (root?: Root) => {
    if (document.querySelector('.notice')) return false;
    const screens = root ? screensOf(root) : [];
    const loading = screens.find((screen) => screen?.name === LOADING);
    return !screens.length || (loading !== undefined && !(loading.props as { failure?: string }).failure);
};

/** Makes all that stands on the open screens anew: the widgets there begin as they would on a new screen. */
export const paintScreens = (root: Root) => {
    for (const group of root.groupMap.values()) {
        for (const node of group.screens) {
            node.link?.paint(true);
            // What another screen covers isn't drawn.
            const isCovered = group.index <= root._lastNoAlphaGroupIndex && node !== root.curShowVNode;
            if (isCovered) root.hideWidget(group, node);
        }
    }
};

/** The same for the labels in the school. Their frames keep their places in the atlas. */
export const paintLabels = () => {
    const { atlas } = game<typeof Labels>('zu_common/mix_render/mix_gui_babylon').MixGUIBabylon;
    for (const frame of atlas?.widgets ?? []) for (const label of frame.children) label.paint(true);
};
