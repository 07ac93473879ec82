import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask, tell } from 'zu_sys/native_impl/util/facade.app';
import { inWebview } from '../util/system';
import * as silent from './log';

export { LogLevel } from '../util/enum';

const { Log } = Native;

const bridged: typeof silent = {
    ...silent,
    notifySendLog: ask(Log, 'notifySendLog', () => null),
    setLocalLogLevel: tell(Log, 'setLocalLogLevel'),
    setConsoleLogLevel: tell(Log, 'setConsoleLogLevel'),
    setLogLocal: tell(Log, 'setLogLocal'),
};

/** Only the web view has a log of its own. */
export const { notifySendLog, setLocalLogLevel, setConsoleLogLevel, setLogLocal } = inWebview() ? bridged : silent;
