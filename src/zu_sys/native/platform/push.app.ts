import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

const listen = methodWithReply(Native.Push, 'onPush');

export const Push = {
    /** Resolves with the next push message. */
    aliyun: () => listen('aliyunpush'),
};
