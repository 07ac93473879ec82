import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask } from 'zu_sys/native_impl/util/facade.app';

export const get = ask(Native.Clipboard, 'get', String);
export const set = ask(Native.Clipboard, 'set');
