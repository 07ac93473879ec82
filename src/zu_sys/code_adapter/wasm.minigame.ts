import { utf8Decode } from '../util/utf8';
import { callHost } from '../wx/call_host.minigame';

type Wasm = typeof WebAssembly;
type Scope = { WebAssembly?: Wasm; WXWebAssembly?: Pick<Wasm, 'Memory' | 'Table' | 'Instance' | 'instantiate'> };

const scope = globalThis as unknown as Scope;
const standard = scope.WebAssembly;
const own = scope.WXWebAssembly;

/** Whether the bytes are the path of a WebAssembly file. Scripts of mini-games contain this path, not the code. */
const isPath = (bytes: Uint8Array) => bytes[0] !== 0;

const readPackage = (filePath: string) =>
    callHost<{ data: ArrayBuffer | string }>((answer) => wx.getFileSystemManager().readFile({ filePath, ...answer }));

const instantiate = async (code: BufferSource, imports?: WebAssembly.Imports) => {
    const bytes = code instanceof ArrayBuffer ? new Uint8Array(code) : (code as Uint8Array);
    if (!isPath(bytes)) return standard!.instantiate(code, imports);
    const path = utf8Decode(bytes);
    // Some hosts open the file themselves, and only accept its path.
    if (own) return own.instantiate(path as unknown as BufferSource, imports);
    return standard!.instantiate((await readPackage(path)).data as ArrayBuffer, imports);
};

if (own || standard) {
    const { Memory, Table, Instance } = own ?? standard!;
    const RuntimeError = standard?.RuntimeError ?? Error;
    Object.assign(scope, { WebAssembly: { ...standard, RuntimeError, Memory, Table, Instance, instantiate } });
}
