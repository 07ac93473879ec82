import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { hashOfRecordFormats } from './record_formats';

const root = mkdtempSync(join(tmpdir(), 'formats-'));
afterAll(() => rmSync(root, { recursive: true }));

const write = (path: string, code: string) => {
    mkdirSync(dirname(join(root, path)), { recursive: true });
    writeFileSync(join(root, path), code);
};

it('changes with the fields of a record, also with those that it imports', () => {
    const record = "import { record, Str } from 'zu_utils/serialization/record';\n";
    write('zu_utils/serialization/record.ts', 'export const record = 1, Str = 2;');
    write(
        'a/talk.struct.ts',
        `${record}import { line } from 'b/line';\nexport const Talk = record({ ...line, id: Str });`,
    );
    write('b/line.ts', "import { mood } from './mood';\nexport const line = { mood };");
    write('b/mood.ts', 'export const mood = 1;');
    const hashes = [hashOfRecordFormats(root)];
    const change = (path: string, code: string) => {
        write(path, code);
        hashes.push(hashOfRecordFormats(root));
    };
    change('b/mood.ts', '// A comment.\nexport const mood = 1;');
    change('zu_utils/serialization/record.ts', 'export const record = 11, Str = 22;');
    expect(new Set(hashes).size).toBe(1);

    change('b/line.ts', "import { mood } from './mood';\nexport const line = { mood, text: 1 };");
    change('b/mood.ts', 'export const mood = 22;');
    change('a/talk.struct.ts', `${record}export const Talk = record({ id: Str });`);
    expect(new Set(hashes).size).toBe(4);
});
