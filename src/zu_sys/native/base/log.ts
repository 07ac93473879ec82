export enum LogLevel {
    Verbose,
    Debug,
    Info,
    Warn,
    Error,
}

export const notifySendLog = async (_count: number, _text: string) => {};
export const setLocalLogLevel = async (_level: LogLevel) => {};
export const setConsoleLogLevel = async (_level: LogLevel) => {};
export const setLogLocal = async (_on: boolean) => {};
