/*
 * Signs players in and out through the app's Login service, with one function per platform. A
 * login's answer goes through the platform's entry in `checks` before the caller gets it
 * unchanged. Logouts skip these checks, and the functions for login listeners first wait for the
 * service to open.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

type Listener = (...answer: unknown[]) => void;
type FailListener = (reason: unknown) => void;

const { Login: Service } = Native;

const valuesIn = (answer: unknown) => {
    const values = (answer as { nameValuePairs?: unknown } | null | undefined)?.nameValuePairs;
    // `typeof null` is also 'object', hence the second test. An empty object passes.
    if (typeof values !== 'object' || values === null) throw new Error('the app gave no account');
    return values;
};

/** Checks that the app's answer contains what the sign-in needs. Otherwise the login fails. */
const checks: Record<string, (answer: unknown) => unknown> = {
    // The values lie three `nameValuePairs` deep, and a gap at any level throws.
    qq: (answer) => valuesIn(valuesIn(valuesIn(answer))),
    weibo: valuesIn,
    wx(answer) {
        const { code } = valuesIn(answer) as { code?: unknown };
        if (typeof code !== 'string' || !code) throw new Error('the app gave no login code');
    },
};

const login = (platform: string) => {
    const enter = methodWithReply(Service, 'login', (answer) => {
        // Platforms without an entry, such as `apple`, are accepted unchecked.
        checks[platform]?.(answer);
        return answer;
    });
    return () => enter(platform);
};

const leave = methodWithReply(Service, 'logout');
const logout = (platform: string) => () => leave(platform);

const callback =
    (method: 'registerLoginCb' | 'unRegisterLoginCb', platform: string) =>
    (listener: Listener, onFail?: FailListener) => {
        // `onFail` serves both steps: it gets the reason if `init` fails, and otherwise goes to
        // the app along with the listener. Without it, a failed `init` passes silently.
        Service.init().then(() => Service[method](platform, listener, onFail), onFail ?? (() => {}));
    };

/** Accounts of other platforms. */
export const Login = {
    qq: login('qq'),
    wx: login('wx'),
    weibo: login('weibo'),
    quicksdk: login('quicksdk'),
    apple: login('apple'),
    yc: login('yc'),
    my: login('my'),
    qq_out: logout('qq'),
    wx_out: logout('wx'),
    weibo_out: logout('weibo'),
    quicksdk_out: logout('quicksdk'),
    apple_out: logout('apple'),
    yc_out: logout('yc'),
    my_out: logout('my'),
    yc_register_login_cb: callback('registerLoginCb', 'yc'),
    yc_unregister_login_cb: callback('unRegisterLoginCb', 'yc'),
    my_register_login_cb: callback('registerLoginCb', 'my'),
    my_unregister_login_cb: callback('unRegisterLoginCb', 'my'),
};
