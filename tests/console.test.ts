import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { enterSchool, openPage } from './open_school';
import { makeQuick } from './players/quick_page';

afterAll(closeBrowser);

/** Calls every global function that isn't in `known`. Returns their names and errors. */
const callAll = async (known: string[]) => {
    const page = globalThis as unknown as Record<string, unknown>;
    const commands = Object.getOwnPropertyNames(page).filter(
        (name) => !known.includes(name) && typeof page[name] === 'function',
    );
    const failed: string[] = [];
    for (const name of commands) {
        try {
            if (name === 'showMsg') (page[name] as (news: object) => void)({ des: '放学了', idx: '1' });
            else await (page[name] as () => unknown)();
        } catch (error) {
            failed.push(`${name}: ${(error as Error).message}`);
        }
    }
    return { commands, failed };
};

it('every command of the console can be called', async () => {
    const { page, close } = await openPage({ path: '/#debug', before: makeQuick });
    const known = await page.evaluate(() => Object.getOwnPropertyNames(globalThis));
    await enterSchool(page);
    const { commands, failed } = await page.evaluate(callAll, known);
    expect(commands.length).toBeGreaterThan(90);
    expect(failed).toEqual([]);
    await close();
});
