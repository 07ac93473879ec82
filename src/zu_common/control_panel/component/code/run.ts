import { ZUSYS } from 'zu_sys/index';

/** Runs what a developer has typed, as the page's console would. Only a debug build does. */
export function runCode(text: string): unknown {
    if (!ZUSYS.Env.get('debug')) throw new Error('this is no debug build');
    // biome-ignore lint/security/noGlobalEval: that is what it is for
    // biome-ignore lint/complexity/noCommaOperator: called like this it sees the page's names and none of these
    return (0, eval)(text);
}
