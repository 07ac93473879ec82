import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { watchBelow } from './watch';

it('reports each edit, also of files and folders that were replaced before', async () => {
    const root = mkdtempSync(join(tmpdir(), 'watch-'));
    const screens = join(root, 'src', 'screens');
    const file = join(screens, 'tips.ts');
    const write = (text: string) => {
        mkdirSync(screens, { recursive: true });
        writeFileSync(file, text);
    };
    /** Replaces the file, as Git and many editors do. */
    const replace = () => {
        writeFileSync(join(root, 'draft'), 'new');
        renameSync(join(root, 'draft'), file);
    };
    write('');
    let changes = 0;
    watchBelow(join(root, 'src'), () => changes++);
    const edits = [
        ...[replace, replace, () => write('a')],
        ...[() => rmSync(screens, { recursive: true }), () => write('b'), () => write('c'), replace],
        ...[() => renameSync(screens, join(root, 'aside')), () => write('d'), () => write('e')],
    ];
    for (const edit of edits) {
        // Waits for the events of the previous edit.
        await new Promise((done) => setTimeout(done, 100));
        changes = 0;
        edit();
        await expect.poll(() => changes, { message: `after edit ${edits.indexOf(edit)}` }).toBeGreaterThan(0);
    }
});
