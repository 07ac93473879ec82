import { BaseTools, type Matcher } from './base_tools';
import { now } from './time';

export enum LogLevel {
    debug = 1,
    info,
    warn,
    error,
    none,
}

type PrintLevel = LogLevel.debug | LogLevel.info | LogLevel.warn | LogLevel.error;

/** Messages below this level are never printed, whatever the patterns say. */
export const logLevel = LogLevel.info;

const patterns = new Map<string, { matcher: Matcher; level: LogLevel }>();
const modules = new Map<string, LogLevel>();
const { debug: printDebug, info: printInfo, warn: printWarn, error: printError } = console;
const printers = {
    [LogLevel.debug]: printDebug,
    [LogLevel.info]: printInfo,
    [LogLevel.warn]: printWarn,
    [LogLevel.error]: printError,
};
let lastLevel: PrintLevel = LogLevel.info;
let lastName = '';

/** Sets the lowest level that modules with a matching name print. The last matching pattern decides. */
export const set = (pattern: string, level: LogLevel) => {
    const matcher = BaseTools.pattern(pattern);
    patterns.set(pattern, { matcher, level });
    for (const name of modules.keys()) if (matcher.test(name)) modules.set(name, level);
};

export const init = (levels: Record<string, LogLevel>) => {
    for (const [pattern, level] of Object.entries(levels)) set(pattern, level);
};

const levelOf = (name: string) => {
    let level = modules.get(name);
    if (level === undefined) {
        level = LogLevel.none;
        for (const entry of patterns.values()) if (entry.matcher.test(name)) level = entry.level;
        modules.set(name, level);
    }
    return level;
};

/** Whether this module prints messages of this level. If so, the next call of `log` prints at this level. */
export const check = (level: PrintLevel, name?: string): boolean => {
    if (level < logLevel || !name || levelOf(name) > level) return false;
    lastLevel = level;
    lastName = name;
    return true;
};

export const debug = (name?: string) => check(LogLevel.debug, name);
export const info = (name?: string) => check(LogLevel.info, name);
export const warn = (name?: string) => check(LogLevel.warn, name);
export const error = (name?: string) => check(LogLevel.error, name);

/** The four checks: `if (Log.cc.warn(name)) Log.log('what happened', value)`. */
export const cc = { debug, info, warn, error };

export const log = (message: unknown, ...values: unknown[]) =>
    printers[lastLevel](lastName, now() / 1000, message, ...values);
