import type { Page } from 'playwright-core';
import type { Widget } from 'zu_gui/widget/widget';
import type { Point } from './players/finger';

interface Box {
    nodeValue?: unknown;
    events: { listeners: Map<string, unknown> };
    firstChild?: Box;
    nextSibling?: Box;
    getBoundingClientRect(): DOMRect;
}

/**
 * Returns where something on the screens can be tapped. Finds it by its text, its id, or the last part of its widget's
 * name. "last button" is the last one of the top screen, usually its close button. "beside" is a point next to pop-ups.
 */
const findThing = (what: string): Point | undefined => {
    if (what === 'beside') return [4, innerHeight * 0.4];
    const isLast = what === 'last button';
    const { findNodeByAttr } = _$zu.require('zu_gui/widget/vnode');
    const root = _$zu.require('zu_gui/main').getRoot();
    const { vdocument } = root;
    const all = (widget: Widget): Widget[] => [...widget.children.flatMap(all).reverse(), widget];
    const inside = (element?: Box): Box[] => {
        const kids: Box[] = [];
        for (let kid = element?.firstChild; kid; kid = kid.nextSibling) kids.push(...inside(kid));
        return element ? [element, ...kids] : [];
    };
    const isWanted = ({ nodeValue, events }: Box) =>
        isLast ? events.listeners.has('pointerclick') : nodeValue === what;
    const isInside = (x: number, y: number) => x > 0 && y > 0 && x < innerWidth && y < innerHeight;
    for (const screen of [...root.children].reverse() as Widget[]) {
        const named = all(screen).flatMap(({ name, tree }): Box[] => {
            const node = name?.endsWith(`-${what}`) ? tree : findNodeByAttr(tree, 'id', what);
            return node?.realNode ?? [];
        });
        const written = inside(screen.tree?.realNode as unknown as Box).filter(isWanted);
        for (const element of [...named, ...(isLast ? written.reverse() : written)]) {
            const { x, y, width, height } = element.getBoundingClientRect();
            const at: Point = vdocument.toScreenPoint(x + width / 2, y + height / 2);
            if (isInside(...at)) return at;
        }
    }
    return undefined;
};

export const find = (page: Page, what: string) => page.evaluate(findThing, what);

/**
 * Runs the page's clock quickly for a while. Otherwise it runs in real time, so that little happens while a test works.
 */
export const pass = (page: Page, milliseconds: number) =>
    page.evaluate(async (time) => {
        quick.rate = 60;
        await new Promise((done) => void setTimeout(done, time));
        quick.rate = 1;
    }, milliseconds);

/**
 * Opens a screen as the game does. Gives the principal's task 60 seconds, because its question closes when no time is
 * left.
 */
export const openScreen = ([name, props]: [name: string, props?: object]) => {
    const { RewardStateC } = _$zu.require('app_b/scene/component/reward_c');
    Object.assign(visit.world.single(RewardStateC), { state: false, timer: 60 });
    _$zu.require('app_a/util/open').popNew(name, { ...props });
};

/** Closes all screens except the main one. */
export const leaveAll = () => {
    const { close, getRoot } = _$zu.require('zu_gui/main');
    const { PageManage } = _$zu.require('app_b/widget/utils/page_manage');
    _$zu.require('app_b/widget/utils/open_screen').closePopUps();
    PageManage.closeBlock();
    for (const screen of [...getRoot().children]) if (!screen.name.endsWith('-main')) close(screen);
};

/** Adds enough money for everything that can be bought. */
export const earn = () => {
    const { AdvertCmdC } = _$zu.require('app_b/ecs/component/school_cmd_c');
    Object.assign(visit.world.single(AdvertCmdC), { info: { money: 10_000_000, buff: 0 } });
};
