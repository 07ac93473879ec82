/**
 * Makes the global object available under all names that scripts use, since hosts name it differently. Defines other
 * global names that the host lacks, such as `atob`.
 */
import { Emitter } from '../code_adapter/events.minigame';
import { plainDecode, plainEncode } from './utf8';

type Scope = Record<string, unknown>;

const standard = globalThis as unknown as Scope;
const names = ['window', 'global', 'GameGlobal'];
/**
 * The first of these names that the host defines becomes the shared scope; `globalThis` serves if
 * there is none.
 */
const scope = (names.map((name) => standard[name]).find(Boolean) ?? standard) as Scope;

for (const name of ['self', ...names]) scope[name] ??= scope;

scope.TextDecoder ??= class {
    decode = (bytes?: Uint8Array | ArrayBuffer) => (bytes ? plainDecode(bytes) : '');
};
scope.TextEncoder ??= class {
    encode = (text = '') => plainEncode(text);
};

const signs = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

// Collects 6 bits per sign and emits a byte whenever 8 are there. For `TWE=`, T and W give 12
// bits, of which the upper 8 are 77 (`M`); the 4 left over and E give 97 (`a`).
scope.atob ??= (text: string) => {
    const bytes: string[] = [];
    let bits = 0;
    let value = 0;
    for (const sign of text.replace(/[=\s]/g, '')) {
        // The mask keeps the number within 24 bits however long the text is; fewer than 8 older
        // bits are still needed.
        value = ((value << 6) | signs.indexOf(sign)) & 0xffffff;
        bits += 6;
        if (bits < 8) continue;
        bits -= 8;
        bytes.push(String.fromCharCode((value >> bits) & 0xff));
    }
    return bytes.join('');
};

class Signal extends Emitter {
    aborted = false;

    /**
     * A second call has no effect, so `abort` is emitted at most once.
     */
    end() {
        if (this.aborted) return;
        this.aborted = true;
        this.emit('abort');
    }
}

scope.AbortSignal ??= Signal;
scope.AbortController ??= class {
    readonly signal = new Signal();
    abort = () => this.signal.end();
};

const mark = scope.qq ? 'ZU_QQ_GAME' : 'ZU_WX_GAME';
scope.navigator ??= { userAgent: mark };
