type Scope = Record<string, unknown>;

const scope = globalThis as unknown as Scope;

const put = (target: Scope, name: string, value: unknown) =>
    Object.defineProperty(target, name, { value, configurable: true, enumerable: true, writable: true });

const isFixed = (name: string) => Object.getOwnPropertyDescriptor(scope, name)?.configurable === false;

/** Makes the names known everywhere, once in a run: only the first adapter does so. */
export const installPage = (names: Scope) => {
    if (scope.__isAdapterInjected) return;
    scope.__isAdapterInjected = true;
    for (const [name, value] of Object.entries(names)) if (!isFixed(name)) put(scope, name, value);
    for (const name of ['window', 'top', 'parent']) if (!isFixed(name)) put(scope, name, scope);
};
