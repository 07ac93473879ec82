import { ZUSYS } from 'zu_sys/index';

/** Runs code like the browser's console. Only works in debug mode. */
export function runCode(text: string): unknown {
    if (!ZUSYS.Env.get('debug')) throw new Error('code only runs in debug mode');
    // biome-ignore lint/security/noGlobalEval: running entered code is the purpose
    // biome-ignore lint/complexity/noCommaOperator: an indirect call runs the code in the global scope
    return (0, eval)(text);
}
