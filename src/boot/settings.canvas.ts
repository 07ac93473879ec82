import { makeEnv } from '../game_env';
import { serverOf } from './server';

/** Returns the settings for hosts without a web page, including the common ones. */
export const canvasSettings = (domains: string[]) => {
    const { canvas } = globalThis as unknown as { canvas: HTMLCanvasElement };
    const load_bar = { canvas, bgurl: 'zu_sys/ui_1.jpg' };
    return {
        ...makeEnv(canvas),
        ...serverOf(domains),
        load_bar,
        load_text: '',
        next_load_text: '',
    };
};
