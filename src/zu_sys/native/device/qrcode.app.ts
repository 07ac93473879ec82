import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask } from 'zu_sys/native_impl/util/facade.app';

export const scan = ask(Native.QRCode, 'scan');
