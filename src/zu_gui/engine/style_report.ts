/**
 * Which messages of the style parsers are logged. With `dev`, warnings and errors are thrown and caught instead, so
 * that a debugger can pause there.
 */
export const switches = { log: false, warn: true, error: false, dev: false };

function print(on: boolean, write: (...parts: unknown[]) => void, parts: unknown[]) {
    if (!switches.dev) {
        if (on) write(...parts);
        return;
    }
    try {
        throw new Error(parts.join(' '));
    } catch {
        // A debugger that pauses on caught exceptions shows the caller.
    }
}

export const log = (...parts: unknown[]) => {
    if (switches.log) console.log(...parts);
};
export const warn = (...parts: unknown[]) => print(switches.warn, console.warn, parts);
export const error = (...parts: unknown[]) => print(switches.error, console.error, parts);
