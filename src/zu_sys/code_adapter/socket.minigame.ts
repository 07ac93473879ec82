import type { HostSocket } from '../host/minigame';
import { Emitter } from './events.minigame';

/** Implements `WebSocket` with the host's sockets. */
export class WebSocket extends Emitter {
    static readonly CONNECTING = 0;
    static readonly OPEN = 1;
    static readonly CLOSING = 2;
    static readonly CLOSED = 3;
    readonly OPEN = WebSocket.OPEN;
    readyState = WebSocket.CONNECTING;
    /** Binary messages always arrive as buffers. */
    binaryType = 'arraybuffer';
    readonly bufferedAmount = 0;
    private readonly task: HostSocket;

    constructor(
        readonly url: string,
        protocols: string | string[] = [],
    ) {
        super();
        this.task = wx.connectSocket({
            url,
            protocols: [protocols].flat(),
            fail: ({ errMsg }) => this.fail(errMsg),
        });
        this.task.onOpen(() => {
            this.readyState = WebSocket.OPEN;
            this.emit('open');
        });
        this.task.onMessage(({ data }) => this.emit('message', { data }));
        this.task.onError(({ errMsg }) => this.fail(errMsg));
        this.task.onClose((reason) => this.end(reason));
    }

    send(data: ArrayBuffer | ArrayBufferView | string) {
        const whole = ArrayBuffer.isView(data)
            ? (data.buffer.slice(data.byteOffset, data.byteOffset + data.byteLength) as ArrayBuffer)
            : data;
        this.task.send({ data: whole, fail: ({ errMsg }) => this.fail(errMsg) });
    }

    close(code = 1000, reason = '') {
        if (this.readyState >= WebSocket.CLOSING) return;
        this.readyState = WebSocket.CLOSING;
        this.task.close({ code, reason });
    }

    private fail(message: string) {
        if (this.readyState === WebSocket.CLOSED) return;
        this.emit('error', { message });
        this.end({ code: 1006, reason: message });
    }

    private end({ code = 1000, reason = '' } = {}) {
        if (this.readyState === WebSocket.CLOSED) return;
        this.readyState = WebSocket.CLOSED;
        this.emit('close', { code, reason, wasClean: code === 1000 });
    }
}
