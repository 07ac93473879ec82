import { afterAll, expect, it } from 'vitest';
import type { Root } from 'zu_gui/root/root';
import { closeBrowser } from './game';
import { openSchool } from './open_school';

afterAll(closeBrowser);

/** A small phone, a larger one with and without the bars of its browser, and a tablet. */
const sizes = [
    [375, 553],
    [390, 664],
    [390, 844],
    [768, 970],
];

/** Screens to check in addition to those of `openers`. */
const pages = [
    ...['recruit-client-recruit_details-recruit_details', 'appoint-client-appoint_page-appoint_page'],
    ...['library-client-library', 'card-client-card-card', 'luck_draw-client-luck_draw', 'statistics-statistics'],
    ...['timeinfo-client-timeinfo-timeinfo', 'task-client-task', 'strategy-strategy_content-strategy_content'],
    ...['newbie-client-score-score', 'newbie-client-examination_paper-examination_paper'],
];

interface Box {
    tag: string;
    offsetLeft: number;
    offsetTop: number;
    offsetWidth: number;
    offsetHeight: number;
    attributes: { scroll_path?: string };
    events: { listeners: Map<string, unknown> };
    firstChild?: Box;
    nextSibling?: Box;
}

/**
 * Opens one screen after the other. Returns the number of their buttons, and as `faults` the screens that aren't
 * centred and the buttons whose middle is outside the window.
 */
function findMisplaced(names: string[]) {
    const gui = _$zu.require('zu_gui/main');
    const root = gui.getRoot() as Root;
    const { getRealNode } = _$zu.require('zu_gui/widget/painter');
    const { openers } = _$zu.require('app_b/utils/dev_screens');
    const { width, height } = root.vdocument;

    const judge = (screen: Box) => {
        let buttons = 0;
        let panel = { size: 0, middle: width / 2 };
        const faults: string[] = [];
        const visit = (box: Box, left: number, top: number) => {
            const { offsetWidth, offsetHeight, tag, attributes, events } = box;
            const [x, y] = [left + box.offsetLeft + offsetWidth / 2, top + box.offsetTop + offsetHeight / 2];
            const size = offsetWidth * offsetHeight;
            if (tag === 'div' && offsetWidth < width && size > panel.size) panel = { size, middle: x };
            if (events.listeners.has('pointerclick')) {
                buttons++;
                if (x < 0 || y < 0 || x > width || y > height) faults.push(`a button at ${x}, ${y}`);
            }
            // Buttons in scrolling content may be outside the window.
            if (attributes.scroll_path) return;
            for (let kid = box.firstChild; kid; kid = kid.nextSibling)
                visit(kid, x - offsetWidth / 2, y - offsetHeight / 2);
        };
        visit(screen, 0, 0);
        const aside = panel.middle - width / 2;
        if (panel.size > (width * height) / 8 && Math.abs(aside) > 20) faults.push(`${aside} beside the middle`);
        return { buttons, faults };
    };

    const opened: Record<string, () => void> = { ...openers };
    for (const name of names) opened[name] = () => _$zu.require('app_a/util/open').popNew(`app_c-${name}`, {});
    const found = { buttons: 0, faults: [] as string[] };
    for (const [name, open] of Object.entries(opened)) {
        const before = new Set(root.children);
        open();
        for (const screen of root.children.filter((one) => !before.has(one))) {
            const { buttons, faults } = judge(getRealNode(screen.tree));
            found.buttons += buttons;
            found.faults.push(...faults.map((fault) => `${name}: ${fault}`));
            gui.close(screen);
        }
    }
    return found;
}

it('every screen is centred in every window size, with its buttons inside', async () => {
    const { page, errors, close } = await openSchool();
    await page.evaluate(() => visit.pause());
    for (const [width, height] of sizes) {
        await page.setViewportSize({ width, height });
        const isFitted = (ratio: number) => {
            const { vdocument } = _$zu.require('zu_gui/main').getRoot();
            return Math.abs(vdocument.width / vdocument.height - ratio) < 0.01;
        };
        await page.waitForFunction(isFitted, width / height);
        const { buttons, faults } = await page.evaluate(findMisplaced, pages);
        expect(faults, `${width} x ${height}`).toEqual([]);
        expect(buttons).toBeGreaterThan(50);
    }
    expect(errors).toEqual([]);
    await close();
}, 120_000);
