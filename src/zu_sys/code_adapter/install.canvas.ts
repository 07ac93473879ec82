type Scope = Record<string, unknown>;

const scope = globalThis as unknown as Scope;

const defineGlobal = (target: Scope, name: string, value: unknown) =>
    Object.defineProperty(target, name, { value, configurable: true, enumerable: true, writable: true });

const isFixed = (name: string) => Object.getOwnPropertyDescriptor(scope, name)?.configurable === false;

/** Defines the names globally. Only the first call in a run has an effect. */
export const installPage = (names: Scope) => {
    if (scope.__isAdapterInjected) return;
    scope.__isAdapterInjected = true;
    for (const [name, value] of Object.entries(names)) if (!isFixed(name)) defineGlobal(scope, name, value);
    for (const name of ['window', 'top', 'parent']) if (!isFixed(name)) defineGlobal(scope, name, scope);
};
