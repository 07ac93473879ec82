/** Makes the size of the game's canvas read-only: some hosts stop drawing after it has changed. */
export const reDefinedCanvas = () => {
    const { canvas } = globalThis as unknown as { canvas: HTMLCanvasElement };
    for (const side of ['width', 'height'] as const) {
        const size = canvas[side];
        Object.defineProperty(canvas, side, { get: () => size, set: () => {} });
    }
};
