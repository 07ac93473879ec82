import { ZUSYS } from 'zu_sys/index';
import type { Mgr } from 'zu_utils/db/mgr_impl';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'zu_common/util/env': typeof import('zu_common/util/env');
    }
}

const MODULE = 'zu_common/util/env';

/** Values that belong to whoever a call is made for; the first argument names a session and is the same for all. */
export class PSession {
    private readonly values = new Map<string, unknown>();

    set(_session: unknown, key: string, value: unknown): void {
        this.values.set(key, value);
    }

    get(_session: unknown, key: string): unknown {
        return this.values.get(key);
    }

    getId(): number {
        return 0;
    }
}

/** The databases and values that handlers of calls work with. */
export class PEnv {
    private readonly values = new Map<string, unknown>();

    constructor(readonly dbMgr: Mgr) {}

    set(key: string, value: unknown): void {
        this.values.set(key, value);
    }

    get(key: string): unknown {
        return this.values.get(key);
    }
}

/** The process's environment, once there is one. */
export let env: PEnv | undefined;

/** For those who can't import it. */
export const getEnv = (): PEnv | undefined => env;

export const initEnv = (dbMgr: Mgr): PEnv => {
    const fresh = new PEnv(dbMgr);
    fresh.set('session', new PSession());
    if (!env) env = fresh;
    else if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('there is an environment already');
    return fresh;
};
