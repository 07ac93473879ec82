import { ZUSYS } from 'zu_sys/index';
import type { Mgr } from 'zu_utils/db/mgr_impl';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'zu_common/util/env': typeof import('zu_common/util/env');
    }
}

const MODULE = 'zu_common/util/env';

/** Values of the player for whom a call is made. A `PEnv` has only one session, so the first argument is ignored. */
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

/** Databases and values for the handlers of calls. */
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

/** Environment of this process; undefined before `initEnv`. */
export let env: PEnv | undefined;

/** Returns `env`. For modules of lower layers, which may not import this module and call it through `reach`. */
export const getEnv = (): PEnv | undefined => env;

export const initEnv = (dbMgr: Mgr): PEnv => {
    const fresh = new PEnv(dbMgr);
    fresh.set('session', new PSession());
    if (!env) env = fresh;
    else if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('there is an environment already');
    return fresh;
};
