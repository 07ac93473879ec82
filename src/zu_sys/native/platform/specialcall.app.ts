/*
 * Reaches further libraries through the single `call` method of the app's SpecialCall service. The
 * named functions only fill in the service, the method and the argument list.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

type Listener = (answer: unknown) => void;

const send = methodWithReply(Native.SpecialCall, 'call');
/**
 * The values become a JSON array, so their order is the order of the library's parameters.
 */
const call = (service: string, method: string, values: unknown[]) => send(service, method, JSON.stringify(values));

/**
 * Opens the service before calling. The listener hangs on a promise, so it runs at most once per
 * `listen`. Failures are logged with the step that failed and don't reach the caller.
 */
const listen = (service: string, method: string, values: unknown[], listener: Listener) => {
    const fail = (step: string) => (reason: unknown) => console.error(`SpecialCall ${service} ${step} fail. `, reason);
    Native.SpecialCall.init().then(
        () => call(service, method, values).then(listener, fail(`- ${method} call`)),
        fail('init'),
    );
};

/** Calls other libraries in the app by name. */
export const SpecialCall = {
    call,
    listen,
    aliyun_bindTag: (target: unknown, tags: unknown, alias: unknown = '') =>
        call('aliyunpush', 'bindTag', [target, tags, alias]),
    aliyun_unbindTag: (target: unknown, tags: unknown, alias: unknown = '') =>
        call('aliyunpush', 'unbindTag', [target, tags, alias]),
    aliyun_bindAccount: (account: string) => call('aliyunpush', 'bindAccount', [account]),
    aliyun_unbindAccount: () => call('aliyunpush', 'unbindAccount', []),
    yc_idVerification: () => call('yc', 'idVerification', []),
    yc_setInitListener: (listener: Listener) => listen('yc', 'setInitListener', [], listener),
    my_setInitListener: (listener: Listener) => listen('my', 'setInitListener', [], listener),
};
