import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

export const get = methodWithReply(Native.Clipboard, 'get', String);
export const set = methodWithReply(Native.Clipboard, 'set');
