// biome-ignore lint/suspicious/noExplicitAny: what is reached has arguments of its own
type Reached = (...args: any[]) => unknown;
type Exports = Record<string, unknown>;

const announced = new Map<string, Exports>();
const reported = new Set<string>();

/** Makes a module known by hand, where no module loader knows it. */
export function announce(moduleName: string, exports: Exports) {
    announced.set(moduleName, exports);
}

/**
 * A function of a module that lies above the caller's, found by name when it is called. One that isn't there does
 * nothing, and says so once. `exportName` can lead into an exported object: "Sounds.play".
 */
export function reach<F extends Reached = Reached>(
    moduleName: string,
    exportName: string,
): (...args: Parameters<F>) => ReturnType<F> | undefined {
    return (...args) => {
        const [target, holder] = member(find(moduleName), exportName);
        if (typeof target === 'function') return target.apply(holder, args);
        report(`${moduleName}.${exportName}`);
        return undefined;
    };
}

function member(exports: Exports | undefined, path: string): [target: unknown, holder: unknown] {
    let [target, holder]: unknown[] = [exports];
    for (const name of path.split('.')) [target, holder] = [(target as Exports | undefined)?.[name], target];
    return [target, holder];
}

function find(moduleName: string): Exports | undefined {
    try {
        return announced.get(moduleName) ?? globalThis._$zu?.require(moduleName);
    } catch {
        return undefined;
    }
}

function report(name: string) {
    if (reported.has(name)) return;
    reported.add(name);
    console.warn(`not reached: ${name}`);
}
