import { all, done, never, nothing } from '../silent';

/** Replaces the `Login` of installed apps, which uses accounts of other platforms. */
export const Login = {
    ...all(
        never,
        'qq',
        'wx',
        'weibo',
        'quicksdk',
        'apple',
        'qq_out',
        'wx_out',
        'weibo_out',
        'quicksdk_out',
        'apple_out',
    ),
    ...all(done, 'yc', 'yc_out', 'my', 'my_out'),
    ...all(nothing, 'yc_register_login_cb', 'yc_unregister_login_cb', 'my_register_login_cb', 'my_unregister_login_cb'),
};
