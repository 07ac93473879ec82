import { get } from '../net/http';

/** Runs the script at `src`. This runtime has no script elements. */
export const runScript = async (src: string) => {
    new Function(String(await get(src)))();
};
