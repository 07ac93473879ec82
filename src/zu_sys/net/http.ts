import { BaseTools } from '../util/base_tools';
import * as base from './http_base';
import { reportRequest } from './retry';

export * from './http_base';

type Headers = Record<string, string>;
type Direction = 'upload' | 'download';
export type OnProcess = (url: string, direction: Direction, total: number, loaded: number) => void;

export class HttpError extends Error {
    constructor(
        readonly url: string,
        readonly type: string,
        readonly reason: string,
        readonly ev?: Event,
        /** HTTP status of the response; 0 if there was none. */
        readonly status = 0,
    ) {
        super(reason);
    }
}

const redirects = [300, 301, 302, 303];
const successes = [0, 200, 304];

interface Transfer {
    /** Time of the last progress, or of the start. */
    lastActive: number;
    abort(): void;
}

/** Running requests. */
export const transfers = new Set<Transfer>();

/** A request without progress for this long counts as hanging. */
const STALL_TIMEOUT_MS = 2000;

/** Aborts all hanging requests. Their callers get an error and can retry. */
export const abortStalledRequests = () => {
    for (const transfer of [...transfers]) if (Date.now() - transfer.lastActive > STALL_TIMEOUT_MS) transfer.abort();
};

export class HttpRequest {
    lastActive = 0;
    onprocess?: OnProcess;
    private readonly xhr = new XMLHttpRequest();

    constructor(
        readonly type: 'GET' | 'POST',
        readonly url: string,
    ) {}

    /** Sends the request. `timeout` is the longest time without progress, in milliseconds; 0 for no limit. */
    request(
        headers?: Headers | null,
        body?: XMLHttpRequestBodyInit | null,
        respType = base.RESP_TYPE_TEXT,
        timeout = 0,
    ): Promise<unknown> {
        const { xhr, url } = this;
        return new Promise((resolve, reject) => {
            let timer: ReturnType<typeof setTimeout> | undefined;
            let isOver = false;
            const end = (settle: () => void) => () => {
                if (isOver) return;
                isOver = true;
                transfers.delete(this);
                clearTimeout(timer);
                settle();
            };
            const fail = (type: string, reason: string, event?: Event) =>
                reject(new HttpError(url, type, reason, event, xhr.status));
            const badStatus = (event?: Event) =>
                fail(base.ERR_NORMAL, `error status: ${xhr.status} ${xhr.statusText}, ${url}`, event);

            const onTimeout = () => {
                const rest = this.lastActive + timeout - Date.now();
                if (rest > 0) {
                    timer = setTimeout(onTimeout, rest);
                    return;
                }
                reportRequest(false);
                end(() => fail(base.ERR_TIMEOUT, `timeout, ${url}`))();
                xhr.abort();
            };
            const onProgress = (direction: Direction) => (event: ProgressEvent) => {
                this.lastActive = Date.now();
                if (!isOver) this.onprocess?.(url, direction, event.total, event.loaded);
            };
            const onLoad = (event: Event) => {
                if (redirects.includes(xhr.status)) {
                    return fail(base.ERR_LOCATION, xhr.getResponseHeader('Location') ?? '');
                }
                if (!successes.includes(xhr.status)) return badStatus(event);
                reportRequest(true);
                if (respType === base.RESP_TYPE_BIN) return resolve(xhr.response ?? new ArrayBuffer(0));
                if (respType !== base.RESP_TYPE_JSON) return resolve(xhr.responseText);
                try {
                    resolve(JSON.parse(xhr.responseText));
                } catch {
                    fail(base.ERR_JSON, `error json: ${xhr.responseText}, ${url}`, event);
                }
            };

            xhr.open(this.type, url, true);
            if (respType === base.RESP_TYPE_BIN) xhr.responseType = 'arraybuffer';
            xhr.onload = (event) => end(() => onLoad(event))();
            xhr.onerror = (event) => {
                reportRequest(false);
                end(() => badStatus(event))();
            };
            xhr.onabort = end(() => fail(base.ERR_ABORT, `abort, ${url}`));
            xhr.onprogress = onProgress('download');
            if (xhr.upload && body) xhr.upload.onprogress = onProgress('upload');
            for (const [name, value] of Object.entries(headers ?? {})) xhr.setRequestHeader(name, value);
            if (timeout > 0) timer = setTimeout(onTimeout, timeout);
            this.lastActive = Date.now();
            transfers.add(this);
            xhr.send(body ?? null);
        });
    }

    abort() {
        this.xhr.abort();
    }
}

export const get = (
    url: string,
    headers?: Headers | null,
    params?: Record<string, unknown> | null,
    respType?: string,
    timeout?: number,
) => {
    const address = params ? `${url}${url.indexOf('?') > 0 ? '&' : '?'}${BaseTools.param(params)}` : url;
    return new HttpRequest('GET', address).request(headers, null, respType, timeout);
};

export const post = (
    url: string,
    headers: Headers | null | undefined,
    body: XMLHttpRequestBodyInit,
    contentType: string,
    respType?: string,
    timeout?: number,
) => new HttpRequest('POST', url).request({ ...headers, 'Content-Type': contentType }, body, respType, timeout);

/** Tries the servers in `urls` in order, the first one twice, until one delivers `path`. */
export class HttpDownload {
    loaded = 0;
    request?: HttpRequest;
    onprocess?: OnProcess;

    constructor(
        readonly urls: string[],
        readonly path: string,
        readonly timeout = 0,
        public total = 0,
    ) {}

    async start(): Promise<ArrayBuffer> {
        for (let attempt = 0; ; attempt++) {
            const request = new HttpRequest('GET', this.urls[Math.max(attempt - 1, 0)] + this.path);
            this.request = request;
            request.onprocess = (_url, direction, total, loaded) => {
                if (direction !== 'download') return;
                // `total` is 0 for a compressed response.
                if (total) this.total = total;
                this.loaded = loaded;
                this.onprocess?.(this.path, 'download', this.total, loaded);
            };
            try {
                return (await request.request(null, null, base.RESP_TYPE_BIN, this.timeout)) as ArrayBuffer;
            } catch (error) {
                if (attempt >= this.urls.length) throw error;
            }
        }
    }

    abort() {
        this.request?.abort();
    }
}
