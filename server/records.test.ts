import { mkdtempSync, readdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { UsedNames } from './records';

test('used names go once a minute, so that many of them delay no sign-in', () => {
    const folder = mkdtempSync(join(tmpdir(), 'used-'));
    const used = new UsedNames(folder);
    expect([used.add('a', 10, 0), used.add('b', 1e6, 20), used.add('b', 1e6, 30)]).toEqual([true, true, false]);
    expect(readdirSync(folder)).toEqual(['10-a', '1000000-b']);
    used.add('c', 1e6, 60000);
    expect(readdirSync(folder)).toEqual(['1000000-b', '1000000-c']);
});
