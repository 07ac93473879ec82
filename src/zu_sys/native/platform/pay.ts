/*
 * Leaves payments pending forever, except `yc` and `my`, which resolve without paying.
 */
import { all, done, never } from '../silent';

export const Pay = {
    ...all(never, 'zfb', 'wx', 'quicksdk', 'apple', 'checkLocalReceipt'),
    ...all(done, 'yc', 'my'),
};
