import type { HostResponse, HostTask } from '../host/minigame';
import { utf8Decode } from '../util/utf8';
import { Emitter } from './events.minigame';

const DONE = 4;
/** The game has timeouts of its own. The host's default would end a request after a minute. */
const HOST_TIMEOUT_MS = 600_000;

/** Implements `XMLHttpRequest` with the host's requests. */
export class XMLHttpRequest extends Emitter {
    static readonly DONE = DONE;
    readyState = 0;
    status = 0;
    statusText = '';
    responseType = '';
    response: unknown = null;
    responseURL = '';
    timeout = 0;
    withCredentials = false;
    readonly upload = new Emitter();
    private method = 'GET';
    private readonly requestHeaders: Record<string, string> = {};
    private responseHeaders: Record<string, string> = {};
    private task?: HostTask;

    get responseText() {
        return typeof this.response === 'string' ? this.response : '';
    }

    open(method: string, url: string) {
        this.method = method;
        this.responseURL = url;
        this.change(1);
    }

    setRequestHeader(name: string, value: string) {
        this.requestHeaders[name] = value;
    }

    getResponseHeader(name: string): string | null {
        return this.responseHeaders[name.toLowerCase()] ?? null;
    }

    getAllResponseHeaders() {
        return Object.entries(this.responseHeaders)
            .map((entry) => entry.join(': '))
            .join('\r\n');
    }

    send(body?: unknown) {
        this.task = wx.request({
            url: this.responseURL,
            method: this.method,
            header: this.requestHeaders,
            data: ArrayBuffer.isView(body)
                ? body.buffer.slice(body.byteOffset, body.byteOffset + body.byteLength)
                : body,
            // By default, the host parses texts that look like JSON.
            dataType: 'text',
            responseType: this.responseType === 'arraybuffer' ? 'arraybuffer' : 'text',
            timeout: HOST_TIMEOUT_MS,
            success: (answer) => this.receive(answer),
            fail: ({ errMsg }) => {
                this.statusText = errMsg;
                this.end('error');
            },
        });
        this.task?.onProgressUpdate?.(({ totalBytesWritten: loaded, totalBytesExpectedToWrite: total }) =>
            this.emit('progress', { loaded, total, lengthComputable: total > 0 }),
        );
    }

    abort() {
        if (!this.task || this.readyState === DONE) return;
        this.task.abort();
        this.end('abort');
    }

    private receive({ data, statusCode, header }: HostResponse) {
        if (this.readyState === DONE) return;
        for (const [name, value] of Object.entries(header ?? {}))
            this.responseHeaders[name.toLowerCase()] = String(value);
        this.status = statusCode;
        this.response = this.read(data);
        const loaded = typeof data === 'string' ? data.length : data.byteLength;
        this.emit('progress', { loaded, total: loaded, lengthComputable: true });
        this.end('load');
    }

    private read(data: ArrayBuffer | string) {
        const text = () => (typeof data === 'string' ? data : utf8Decode(data));
        if (this.responseType === 'arraybuffer') return data;
        return this.responseType === 'json' ? JSON.parse(text()) : text();
    }

    private end(type: 'load' | 'error' | 'abort') {
        if (this.readyState === DONE) return;
        this.change(DONE);
        this.emit(type);
        this.emit('loadend');
    }

    private change(state: number) {
        this.readyState = state;
        this.emit('readystatechange');
    }
}
