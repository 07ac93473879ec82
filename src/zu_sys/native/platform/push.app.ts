import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask } from 'zu_sys/native_impl/util/facade.app';

const listen = ask(Native.Push, 'onPush');

export const Push = {
    /** Settles with the first message. */
    aliyun: () => listen('aliyunpush'),
};
