import { makeEnv } from '../game_env';

/** What a host without a page adds to the settings: where the game's server is, and how the progress looks. */
export const canvasSettings = (domains: string[]) => {
    const [, scheme, host, port] = /^(https?):\/\/([^/:]+)(?::(\d+))?/.exec(domains[0]) ?? [];
    if (!host) throw new Error(`${domains[0]} is not the address of a server`);
    const { canvas } = globalThis as unknown as { canvas: HTMLCanvasElement };
    const load_bar = { canvas, bgurl: 'zu_sys/ui_1.jpg' };
    return {
        ...makeEnv(canvas),
        domains,
        remote: host,
        remoteBase: host,
        remoteDomain: host,
        main: host,
        remotePort: Number(port ?? (scheme === 'https' ? 443 : 80)),
        load_bar,
        next_load_bar: load_bar,
        load_text: '',
        next_load_text: '',
    };
};
