import { makeEnv } from '../game_env';
import { serverOf } from './server';

/** What a host without a page adds to the settings: where the game's server is, and how the progress looks. */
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
