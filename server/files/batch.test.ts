import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { Result, stringify } from 'zu_sys/load/down_load';
import { Depend } from 'zu_sys/util/depend';
import { parseTree } from './batch';

/** The batch requests that the game makes for these files. */
const request = (files: [path: string, size: number][], limitLength = 924) => {
    const root = new Depend.DirDependInfo('');
    const dirs = new Map([['', root]]);
    for (const [path, size] of files) {
        Depend.InitDir(new Depend.FileDependInfo([path, size, '', null]), dirs, true);
    }
    const batches: Result[] = [];
    do {
        batches.push(new Result());
        stringify(root, limitLength, batches.at(-1)!);
    } while (batches.at(-1)!.next);
    return batches;
};

const name = fc
    .string({ unit: fc.constantFrom(..."ab.():&%+ '中"), minLength: 1, maxLength: 6 })
    .filter((text) => !/^\.|\.$/.test(text));

describe('the tree of a batch request', () => {
    it('groups files by folder and suffix', () => {
        const files = ['ui/a.png', 'ui/b.png', 'ui/icon/c.png', 'ui/d.json', 'top/x.png'];
        const [{ url }] = request(files.map((path) => [path, 1]));
        expect(url).toBe(':top(png(x):)ui(png(b:a)json(d):icon(png(c):))');
    });

    it('contains every file exactly once, in however many requests', () => {
        const paths = fc.uniqueArray(fc.array(name, { minLength: 1, maxLength: 4 }).map((parts) => parts.join('/')));
        fc.assert(
            fc.property(paths, fc.integer({ min: 200, max: 400 }), (all, limit) => {
                const batches = request(
                    all.map((path) => [path, 1]),
                    limit,
                );
                const named = batches.map(({ url }) => parseTree(url));
                expect(named).toEqual(batches.map(({ files }) => files.map(({ path }) => path)));
                expect(named.flat().sort()).toEqual([...all].sort());
            }),
        );
    });

    it('holds at most eight megabytes, but any single file', () => {
        const files = (count: number, size: number) =>
            Array.from({ length: count }, (_, i): [string, number] => [`a/${i}.bin`, size]);
        const counts = (list: [string, number][]) => request(list).map((batch) => batch.files.length);
        expect(counts(files(30, 2 ** 20))).toEqual([8, 8, 8, 6]);
        expect(counts(files(2, 2 ** 24))).toEqual([1, 1]);
    });

    it.each(['png(a', 'png)', ':a(b('])('is rejected if malformed: %s', (tree) => {
        expect(() => parseTree(tree)).toThrow();
    });
});
