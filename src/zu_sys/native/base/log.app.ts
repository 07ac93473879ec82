import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask, tell } from 'zu_sys/native_impl/util/facade.app';

export { LogLevel } from '../util/enum';

const { Log } = Native;

export const notifySendLog = ask(Log, 'notifySendLog', () => null);
export const setLocalLogLevel = tell(Log, 'setLocalLogLevel');
export const setConsoleLogLevel = tell(Log, 'setConsoleLogLevel');
export const setLogLocal = tell(Log, 'setLogLocal');
