import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

export const scan = methodWithReply(Native.QRCode, 'scan');
