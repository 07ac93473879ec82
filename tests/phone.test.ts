import type { Page } from 'playwright-core';
import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { openSchool } from './open_school';

afterAll(closeBrowser);

/** Makes the page report a GPU. Without one, as on test machines, the game draws differently. */
const showChip = () => {
    const { getParameter } = WebGLRenderingContext.prototype;
    WebGLRenderingContext.prototype.getParameter = function (what) {
        const answer = getParameter.call(this, what);
        return /swiftshader/i.test(String(answer)) ? 'Adreno (TM) 640' : answer;
    };
};

type Point = [x: number, y: number];

/** Returns the average colours of the screen around some points. */
const seeColours = async (page: Page, points: Point[]) => {
    const source = `data:image/png;base64,${(await page.screenshot()).toString('base64')}`;
    const read = async ([picture, places]: [string, Point[]]) => {
        const image = new Image();
        image.src = picture;
        await image.decode();
        const { width, height } = image;
        const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!;
        context.drawImage(image, 0, 0);
        return places.map(([x, y]) => {
            const { data } = context.getImageData(x - 5, y - 5, 11, 11);
            const sums = [0, 0, 0];
            data.forEach((value, i) => {
                if (i % 4 < 3) sums[i % 4] += value;
            });
            return sums.map((sum) => Math.round((4 * sum) / data.length));
        });
    };
    return page.evaluate(read, [source, points] as [string, Point[]]);
};
const distance = (a: number[], b: number[]) => Math.max(...a.map((value, i) => Math.abs(value - b[i])));

/** Colours during a lesson, with the camera in its first position. */
const LOOKS: [what: string, at: Point, colour: number[]][] = [
    ['a lawn', [74, 598], [159, 208, 103]],
    ['the court', [159, 534], [248, 230, 199]],
    ['the staff’s button', [50, 810], [228, 99, 73]],
    ['the posts’ button', [112, 810], [81, 181, 70]],
    ['the figures’ button', [302, 810], [58, 171, 156]],
];

/** Returns the students who sit in the visible classroom, with their page coordinates. */
const findStudents = () => {
    const { modelMap } = _$zu.require('app_b/constant/scene_data').SchoolScene.recycle.optModel;
    return [...modelMap].flatMap(([name, { model }]): [string, Point][] => {
        if (!name.includes('$mod_student') || !model.isEnabled || !model.animOpt?.animName.startsWith('sit')) return [];
        const { x, y, z } = model.rootImpl.getAbsolutePosition();
        const [left, top] = visit.pointOf([x, y + 1, z]);
        return left > 140 && left < 320 && top > 180 && top < 600 ? [[name, [left, top]]] : [];
    });
};

const hide = (names: string[]) => {
    const { modelMap } = _$zu.require('app_b/constant/scene_data').SchoolScene.recycle.optModel;
    for (const name of names) modelMap.get(name).model.setEnabled(false);
};

/** Whether notes about income or wages cover the classroom. */
const isHidden = () =>
    _$zu
        .require('zu_gui/main')
        .getRoot()
        .children.some(({ name }: { name: string }) => name.endsWith('gold_msg'));

it('a phone draws the school, the people in it and the main screen over it', async () => {
    const game = await openSchool({ before: (page) => page.addInitScript(showChip) });
    const { page } = game;
    await page.evaluate(() => visit.until(250));
    await expect.poll(async () => (await page.evaluate(findStudents)).length, { timeout: 60_000 }).toBeGreaterThan(4);
    await page.evaluate(() => visit.pause());
    const points = LOOKS.map(([, at]) => at);
    const findWrong = async () => {
        const seen = await seeColours(page, points);
        return LOOKS.flatMap(([what, , colour], i) => (distance(seen[i], colour) > 40 ? `${what}: ${seen[i]}` : []));
    };
    await expect.poll(findWrong, { timeout: 60_000 }).toEqual([]);
    await game.picture('phone');

    await expect.poll(() => page.evaluate(isHidden), { timeout: 60_000 }).toBe(false);
    const students = await page.evaluate(findStudents);
    const places = students.map(([, at]) => at);
    let before: number[][] = [];
    const countGone = async () =>
        (await seeColours(page, places)).filter((colour, i) => distance(colour, before[i]) > 15).length;
    // Counts the places that change between two screenshots: something may be passing in front of the students.
    const countMoved = async () => {
        before = await seeColours(page, places);
        return countGone();
    };
    await expect.poll(countMoved, { timeout: 60_000 }).toBeLessThan(students.length / 2);
    await page.evaluate(
        hide,
        students.map(([name]) => name),
    );
    await expect.poll(countGone, { timeout: 60_000 }).toBe(students.length);
    expect(game.errors).toEqual([]);
    await game.close();
}, 240_000);
