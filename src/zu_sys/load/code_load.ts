import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { createURL, revokeURL } from '../net/bloburl';
import type { FileDependInfo } from '../util/depend';
import { Env } from '../util/env';
import { FileLoad } from './file_load';
import { isEssential } from './fileload_base';
import { runScript } from './script';

const isEntry = (path: string) => /\/game\.[^./]+$/.test(`/${path}`);

/** Runs scripts directly from the servers. */
export class CodeLoad extends FileLoad {
    override async start(): Promise<void> {
        const files = [...this.files.values()].filter(({ path }) => !isEntry(path));
        try {
            await Promise.all(files.map((file) => this.run(file)));
        } catch (error) {
            this.onResult(null, error);
            throw error;
        }
        this.onResult(new Map());
    }

    /** Tries the first server twice, then each of the others. */
    private async run({ path, sign, size }: FileDependInfo) {
        const domains = Env.get<string[]>('domains');
        for (const domain of [domains[0], ...domains]) {
            try {
                await runScript(`${domain}${Env.get('root_path')}${path}?${sign}`);
            } catch {
                continue;
            }
            this.loaded += size;
            this.onProcess(path, 'codeLoad', this.total, this.loaded);
            return;
        }
        throw new Error(`${domains[0]}${Env.get('root_path')}${path} cannot be loaded`);
    }
}

const digest = async (bytes: Uint8Array) =>
    // Browsers offer `crypto.subtle` only on secure origins, and some hosts not at all.
    globalThis.crypto?.subtle
        ? new Uint8Array(await crypto.subtle.digest('SHA-256', bytes as BufferSource))
        : sha256(bytes);

/** WebAssembly files contain code, but don't have the type `CODE`: the game loads them as bytes. */
const isCompiled = (path: string) => path.endsWith('.wasm');

/** Whether a file matches its sign in the file list. Only checks code and configuration: true for all other files. */
export const isIntact = async ({ path, sign }: FileDependInfo, bytes: Uint8Array): Promise<boolean> =>
    !(isEssential(path) || isCompiled(path)) || bytesToHex(await digest(bytes)).startsWith(sign);

/** Runs a script from its bytes. Resolves with false, so that a second request for the file doesn't run it again. */
export const loadCodeFromBytes = async (path: string, bytes: Uint8Array): Promise<false> => {
    // Address of the script in stack traces, by which the server finds its source map.
    const name = `\n//# sourceURL=${location.origin}/${path}`;
    const url = createURL(new Blob([bytes as BlobPart, name]), 'text/javascript');
    try {
        await runScript(url);
        return false;
    } finally {
        revokeURL(url);
    }
};
