import { now } from 'zu_utils/lang/time';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'zu_common/ui/pointerhook';

export interface Hook {
    /** Numbers of the cells to tap, joined. */
    hcode: string;
    hactive: () => void;
    hquit: () => void;
}

const COLUMN = 0.33;
const ROW = 0.25;

function attempt(action: () => void) {
    try {
        action();
    } catch (error) {
        reportFailure(MODULE, error);
    }
}

/**
 * Developers' tools that are switched on by a sequence of taps. The screen has three by four cells, numbered from 1.
 */
export class PointerHook {
    static readonly CODE_LENGTH = 10;
    /** Milliseconds after which the next tap begins a new sequence. */
    static readonly WAIT_MAX_TIME = 10000;
    /** Switches all tools off. */
    static readonly QUIT_CODE = '9797979797';
    static lastDownTime = 0;
    static readonly hookMap = new Map<string, Hook>();
    static recordCodes: number[] = [];

    static addHook(hook: Hook) {
        PointerHook.hookMap.set(hook.hcode, hook);
    }

    /** Called for every press, with its position as a fraction of the screen's width and height. */
    static downFire(x: number, y: number) {
        const time = now();
        if (time - PointerHook.lastDownTime >= PointerHook.WAIT_MAX_TIME) PointerHook.clearCodes();
        const codes = PointerHook.recordCodes;
        codes.push(PointerHook.formatCode(x, y));
        if (codes.length > PointerHook.CODE_LENGTH) codes.shift();
        if (codes.length === PointerHook.CODE_LENGTH) PointerHook.check(codes.join(''));
        PointerHook.lastDownTime = time;
    }

    static check(code: string) {
        if (code === PointerHook.QUIT_CODE) {
            PointerHook.quit();
            PointerHook.clearCodes();
            return;
        }
        const hook = PointerHook.hookMap.get(code);
        if (hook) attempt(hook.hactive);
    }

    static quit() {
        for (const hook of PointerHook.hookMap.values()) attempt(hook.hquit);
    }

    static clearCodes() {
        PointerHook.recordCodes = [];
    }

    static formatCode(x: number, y: number) {
        return Math.floor(x / COLUMN) + 3 * Math.floor(y / ROW) + 1;
    }
}
