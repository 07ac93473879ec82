/** From now on nobody changes the size of the game's canvas: some hosts draw nothing any more after that. */
export const reDefinedCanvas = () => {
    const { canvas } = globalThis as unknown as { canvas: HTMLCanvasElement };
    for (const side of ['width', 'height'] as const) {
        const size = canvas[side];
        Object.defineProperty(canvas, side, { get: () => size, set: () => {} });
    }
};
