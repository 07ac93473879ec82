import { ZUSYS } from 'zu_sys/index';

/** What happened in each round, in all battles since the game was started. */
export const Log = { log: new Map<number, string[]>() };

export function linesOf(round: number): string[] {
    let lines = Log.log.get(round);
    if (!lines) {
        lines = [];
        Log.log.set(round, lines);
    }
    return lines;
}

export function log() {
    console.log(Log.log);
    return Log.log;
}

const CONSOLE = 'app_b/fight';

/** For a developer who watches the battle on the console. */
export function logInfo(message: unknown, ...values: unknown[]) {
    if (ZUSYS.Log.cc.info(CONSOLE)) ZUSYS.Log.log(message, ...values);
}

/** Something in the tables doesn't fit: the battle goes on without it. */
export function logProblem(level: 'warn' | 'error', message: string) {
    if (ZUSYS.Log.cc[level](CONSOLE)) ZUSYS.Log.log(message);
}
