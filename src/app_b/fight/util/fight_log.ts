import { ZUSYS } from 'zu_sys/index';

/** Log of all battles since the start of the game, by round. */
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

/** Logs details of a battle for developers. */
export function logInfo(message: unknown, ...values: unknown[]) {
    if (ZUSYS.Log.cc.info(CONSOLE)) ZUSYS.Log.log(message, ...values);
}

/** Logs an error in the data of a battle. The battle continues without the faulty part. */
export function logProblem(level: 'warn' | 'error', message: string) {
    if (ZUSYS.Log.cc[level](CONSOLE)) ZUSYS.Log.log(message);
}
