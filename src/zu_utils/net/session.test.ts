/*
 * Follows session values through one in-memory database: written for a user, read back by user and
 * key, then restored into another session. The steps build on each other, so their order matters.
 */
import { expect, test } from 'vitest';
import * as env from 'zu_common/util/env';
import { CDB } from 'zu_utils/db/client';
import { Mgr } from 'zu_utils/db/mgr_impl';
import { provide } from 'zu_utils/util/reach.fixture';
import { SessionTab } from './autologin.struct';
import { getCacheSession, getSession, replaceSession, setSession } from './autologin_new';
import { Session } from './session_new';

provide('zu_common/util/env', env);

test('session values are stored for each user, and restored', async () => {
    // Has to come before `initEnv`, as it expects a write without that setup to reject.
    await expect(setSession([['a', '1']], 'panda')).rejects.toThrow();
    const databases = new Mgr();
    databases.register('memory', new CDB());
    const values = env.initEnv(databases);
    expect(getSession('a')).toBeUndefined();
    values.set('session', new Session('1', new Map([['_$user', 'panda']])));
    await expect(getCacheSession('panda')).rejects.toThrow('The table is not exist, query fail!');
    databases.write_sync((tr) => tr.alter_sync('memory', SessionTab._$info.name, 'table'));

    await setSession([
        ['a', '0'],
        ['c', '3'],
    ]);
    // Writes merge by key: `a` changes from 0 to 1, `c` stays and `b` is added. Without a user
    // argument they go to panda, the session's `_$user`.
    await setSession([
        ['a', '1'],
        ['b', '2'],
    ]);
    await setSession([['a', '9']], 'tiger');
    const entries = await getCacheSession('panda');
    expect(entries.map(({ key, value }) => key + value)).toEqual(['a1', 'c3', 'b2']);
    expect(await getCacheSession('panda', 'b')).toEqual([entries[2]]);
    expect([await getCacheSession('panda', 'x'), await getCacheSession('lion')]).toEqual([[], []]);

    // This session has no `a` of its own, so the 1 read below must come from panda's stored
    // values.
    values.set('session', new Session('2', new Map([['empty', '']])));
    await replaceSession('panda');
    expect([getSession('a'), getSession('_$user')]).toEqual(['1', undefined]);
    expect((values.get('session') as Session).get('empty', 'nothing')).toBe('nothing');
});
