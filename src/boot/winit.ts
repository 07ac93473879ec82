import { trackBackground } from 'zu_sys/setup/background';
import { loadRequired } from 'zu_sys/setup/load_required';
import { type Config, main } from 'zu_sys/setup/main';
import type { DependEntry } from 'zu_sys/util/depend';
import { now } from 'zu_sys/util/time';
import { loadJson } from './load_json';
import type { Known } from './versions';

type Settings = Config & { root_path: string; version_path: string; start_time: number; form?: string };
type FindVersion = (
    name: string,
    domains: string[],
    root: string,
    versionPath: string,
    form?: string,
) => Promise<Known | undefined>;

/** Functions for scripts outside the game. */
const calls = {
    loadJson(
        domains: string[],
        path: string,
        timeout: number,
        success: (value: unknown) => void,
        fail: (address: string, error: unknown) => void,
    ) {
        loadJson(domains, path, timeout).then(success, (error) => fail(domains[0] + path, error));
    },

    loadFail: (address: string, error: unknown) => console.error(`${error}, ${address}`),
};

/** Data and functions that the host's first script and the game share during the whole run. */
export interface Winit extends Partial<typeof calls> {
    env?: Record<string, unknown>;
    benchmark: string;
    /** Requests the version. Calls `next` if this game can read the server's tables. */
    start?(): Promise<boolean>;
    /** Starts the game with the list of its files. Resolves with false on a device that can't run it. */
    next?(list: DependEntry[], times?: number[]): Promise<boolean>;
}

declare global {
    interface Window {
        winit: Winit;
        __isNew: boolean;
    }
}

/**
 * Starts the game with these settings.
 *
 * @param measured further settings that are determined asynchronously
 * @param offerUpdate called instead of the start if this game can't read the server's tables
 */
export const startGame = (
    env: Settings,
    findVersion: FindVersion,
    measured: Promise<object> = Promise.resolve({}),
    offerUpdate?: () => unknown,
) => {
    const next = async (list: DependEntry[], times: number[] = []) => {
        console.log('ver, sys, depend times: ', times);
        return main(Object.assign(env, await measured), list);
    };
    const start = async () => {
        const startTime = now();
        const loadVersion = () => findVersion(env.name, env.domains, env.root_path, env.version_path, env.form);
        const known = await loadRequired(loadVersion);
        if (!known) {
            offerUpdate?.();
            return true;
        }
        const { version, list } = known;
        Object.assign(env, { version });
        return next(list, [startTime - env.start_time, 0, now() - startTime].map(Math.round));
    };
    Object.assign(window.winit, calls, { env, start, next });
    window.__isNew = true;
    trackBackground();
    return start();
};
