import { RenderLauncher } from 'zu_sys/render/render_launcher.canvas';

const canvas = Object.assign(document.querySelector('canvas')!, { width: 100, height: 60 });
const image = Object.assign(document.createElement('canvas'), { width: 8, height: 8 });
image.getContext('2d')!.fillRect(0, 0, 8, 8);

RenderLauncher.active(canvas, 'progress', { bgurl: 'start.jpg', image });
const gl = canvas.getContext('webgl')!;

export const tools = {
    /** Draws the start screen with this progress. Returns ten colours of the row `y` pixels above the lower edge. */
    draw(progress: number, y: number) {
        RenderLauncher.updateProgress(progress);
        RenderLauncher.webgldemo!.loop();
        const row = new Uint8Array(100 * 4);
        gl.readPixels(0, y, 100, 1, gl.RGBA, gl.UNSIGNED_BYTE, row);
        return Array.from({ length: 10 }, (_, i) => row.slice((i * 10 + 5) * 4, (i * 10 + 5) * 4 + 4).join());
    },
};

Object.assign(window, { tools, ready: true });
