import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply, oneWayMethod } from 'zu_sys/native_impl/util/facade.app';
import { inWebview } from '../util/system';
import * as silent from './log';

export { LogLevel } from '../util/enum';

const { Log } = Native;

const bridged: typeof silent = {
    ...silent,
    notifySendLog: methodWithReply(Log, 'notifySendLog', () => null),
    setLocalLogLevel: oneWayMethod(Log, 'setLocalLogLevel'),
    setConsoleLogLevel: oneWayMethod(Log, 'setConsoleLogLevel'),
    setLogLocal: oneWayMethod(Log, 'setLogLocal'),
};

/** Only the app's web view has its own log. On other pages, these functions do nothing. */
export const { notifySendLog, setLocalLogLevel, setConsoleLogLevel, setLogLocal } = inWebview() ? bridged : silent;
