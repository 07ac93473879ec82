const nothing = () => {};

/** Members of a canvas that the game's libraries use besides drawing. Hosts without a DOM lack them. */
const missing = {
    style: {},
    addEventListener: nothing,
    removeEventListener: nothing,
    setAttribute: nothing,
    focus: nothing,
};

export const completeCanvas = <T extends object>(canvas: T): T => {
    const own = canvas as unknown as Record<string, unknown>;
    for (const [name, value] of Object.entries(missing)) own[name] ??= value;
    own.getBoundingClientRect ??= () => ({ left: 0, top: 0, x: 0, y: 0, width: innerWidth, height: innerHeight });
    return canvas;
};
