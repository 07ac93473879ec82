import type { LogLevel } from '../util/enum';

export { LogLevel } from '../util/enum';

export const notifySendLog = async (_count: number, _text: string): Promise<unknown> => undefined;
export const setLocalLogLevel = async (_level: LogLevel) => {};
export const setConsoleLogLevel = async (_level: LogLevel) => {};
export const setLogLocal = async (_on: boolean) => {};
