import { all, never } from '../silent';

const missing = (..._args: unknown[]) => console.error('未实现该方法 SpecialCall.listen');

/** Replaces calls to libraries that only installed apps have. */
export const SpecialCall = {
    ...all(never, 'call', 'aliyun_bindTag', 'aliyun_unbindTag', 'aliyun_bindAccount', 'aliyun_unbindAccount'),
    ...all(never, 'yc_idVerification'),
    ...all(missing, 'listen', 'yc_setInitListener', 'my_setInitListener'),
};
