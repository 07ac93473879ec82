/** Makes the size of the game's canvas read-only. Assignments to it are ignored. */
export const reDefinedCanvas = () => {
    const { canvas } = globalThis as unknown as { canvas: HTMLCanvasElement };
    for (const side of ['width', 'height'] as const) {
        const size = canvas[side];
        Object.defineProperty(canvas, side, { get: () => size, set: () => {} });
    }
};
