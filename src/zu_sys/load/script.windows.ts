import { get } from '../net/http';

/** Runs the script at `src`: a runtime without a page has no elements that would. */
export const runScript = async (src: string) => {
    new Function(String(await get(src)))();
};
