import type { WindowsHost } from '../host/windows';
import type { DependEntry } from '../util/depend';

const host = globalThis as unknown as WindowsHost;

/** Files that were installed with the game. */
export const Asset = {
    async get(): Promise<DependEntry[]> {
        return ((await host.get_assets?.()) as DependEntry[] | undefined) ?? [];
    },

    async read(path: string): Promise<Uint8Array | null> {
        const bytes = await host.read_asset?.(path);
        return bytes ? new Uint8Array(bytes) : null;
    },
};
