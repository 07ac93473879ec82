import { type LaunchOptions, RenderLauncher } from '../render/render_launcher.canvas';

interface Settings extends LaunchOptions {
    canvas: HTMLCanvasElement;
}

/** Progress bars that haven't been closed. */
const open = new Set<ProgressBar>();

/** Progress bar on the start screen, which stays until the game replaces it. */
export class ProgressBar {
    total = 0;
    loaded = 0;
    /** From 0 to 1. Never decreases. */
    progress = 0;

    constructor(settings: Settings) {
        open.add(this);
        if (!RenderLauncher.webgldemo) RenderLauncher.active(settings.canvas, 'progress', settings);
    }

    show(_text: string, total: number, loaded: number) {
        this.total = total;
        this.loaded = loaded;
        this.update();
    }

    onProcess(_path: string, _step: string, _total: number, loaded: number) {
        this.loaded = loaded;
        this.update();
    }

    flush() {
        RenderLauncher.updateProgress(1);
    }

    clear() {
        this.total = 0;
        this.loaded = 0;
        open.delete(this);
        RenderLauncher.updateProgress(open.size ? 0 : 1);
    }

    private update() {
        if (this.total) this.progress = Math.max(this.progress, this.loaded / this.total);
        RenderLauncher.updateProgress(this.progress);
    }
}
