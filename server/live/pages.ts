import { readFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';
import { build } from 'esbuild';
import type { DependEntry } from 'zu_sys/util/depend';
import type { SiteFile } from '../../tools/build/site';
import type { Web } from '../web';
import { KnownCode } from './edits';
import { isBundle, isReplaceable, isTemplates, screensOf } from './file_kinds';
import { KnownModels } from './models';
import type { LiveUpdate } from './page/main';

/** Message that makes a page reload. */
const restart = 'data: null\n\n';

const isIgnored = (path: string) => path.startsWith('maps/');
const indexPath = 'index.html';

/** A page that missed more messages than this while it was loading or disconnected is restarted. */
const MAX_KEPT_MESSAGES = 20;

/** Finds templates that couldn't be compiled: their code only throws the error. */
const templateErrors = /throw new Error\(["'`](src\/[\w/.-]+\.tpl)/g;

/** Open pages during development. They receive each change, and apply it without a reload if they can. */
export class LivePages {
    private readonly open = new Set<ServerResponse>();
    private readonly code = new KnownCode();
    private readonly models = new KnownModels((path) => this.read(path));
    /** Templates that already had errors when the server was started. */
    private brokenAtStart = new Set<string>();
    /** Changed files that weren't sent yet, because a template of the same package has an error. */
    private heldBack: string[] = [];
    private indexPage = '';
    private script = '';
    /**
     * Last messages to open pages, each with the version of the game that it leads to. The first one only marks the
     * oldest version that can be updated.
     */
    private messages: { version: string; text: string }[] = [];

    constructor(
        private readonly root: string,
        private readonly list: () => Map<string, SiteFile>,
        private readonly version: () => string,
    ) {}

    async start(web: Web) {
        const files = [...this.list().keys()];
        this.messages = [{ version: this.version(), text: '' }];
        this.updateFor(files);
        this.brokenAtStart = new Set(files.filter(isTemplates).flatMap(this.errorsIn));
        const result = await build({
            entryPoints: ['server/live/page/main.ts'],
            bundle: true,
            write: false,
            target: 'es2022',
            logLevel: 'silent',
        });
        this.script = result.outputFiles[0].text;
        web.onRequest('/changes', (request, response) => {
            response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' });
            // After a lost connection, the browser sends the id of the last message that it received.
            const version = request.headers['last-event-id'] ?? request.url?.split('?')[1];
            response.write(this.missedSince(String(version)));
            this.open.add(response);
            response.on('close', () => this.open.delete(response));
        });
        web.onRequest('/live.js', (_request, response) => {
            response.writeHead(200, { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-cache' });
            response.end(this.script);
        });
    }

    stop() {
        for (const response of this.open) response.end();
        this.open.clear();
    }

    /** Script element that makes a page receive changes. */
    get tag() {
        return `<script src="/live.js" data-version="${this.messages.at(-1)?.version}"></script>\n`;
    }

    announce(changed: string[]) {
        const update = this.updateFor([...this.heldBack, ...changed]);
        const version = this.version();
        const text = update ? `id: ${version}\ndata: ${JSON.stringify(update)}\n\n` : restart;
        // Older pages can't catch up after a restart message.
        this.messages = [...(update ? this.messages.slice(-MAX_KEPT_MESSAGES) : []), { version, text }];
        for (const response of this.open) response.write(text);
    }

    /** Messages that were sent after `version`. A build often finishes while a page is still loading. */
    private missedSince(version: string) {
        const last = this.messages.map((message) => message.version).lastIndexOf(version);
        if (last < 0) return restart;
        const missed = this.messages.slice(last + 1).map(({ text }) => text);
        return missed.join('') || '\n';
    }

    /** Returns the update for open pages, or undefined if every page must reload. */
    private updateFor(changed: string[]): LiveUpdate | undefined {
        // Ignores deleted files, such as an atlas image: updated pages no longer request them.
        const seen = changed.filter((path) => !isIgnored(path) && path !== indexPath && this.list().has(path));
        const models = this.models.update(seen);
        const edits = this.code.update(seen.filter(isBundle).map((path) => [path, this.read(path)]));
        const isOther = changed.includes(indexPath) && this.hasIndexChanged();
        const isKnown = (path: string) => isBundle(path) || isReplaceable(path) || screensOf(path) !== undefined;
        this.heldBack = [];
        if (!edits || !models || isOther || !seen.every(isKnown)) return undefined;
        const screens = [...new Set(seen.flatMap((path) => screensOf(path) ?? []))].filter(this.hasNoErrors);
        this.heldBack = seen.filter((path) => screensOf(path) && !screens.includes(screensOf(path)!));
        const entriesOf = (isWanted: (path: string) => boolean) =>
            [...this.list().values()]
                .filter(({ path }) => isWanted(path))
                .map(({ path, size, sign }): DependEntry => [path, size, sign, null]);
        const files = entriesOf((path) =>
            isReplaceable(path) ? seen.includes(path) : screens.includes(screensOf(path) ?? ''),
        );
        return { signs: entriesOf((path) => seen.includes(path)), files, edits, screens, models };
    }

    private read(path: string) {
        return readFileSync(join(this.root, path), 'utf8');
    }

    /** Ignores the signs of scripts in the page, which change with the code. */
    private hasIndexChanged() {
        const before = this.indexPage;
        this.indexPage = this.read(indexPath).replace(/\?\w{24}/g, '');
        return this.indexPage !== before;
    }

    private errorsIn = (path: string) => [...this.read(path).matchAll(templateErrors)].map(([, file]) => file);

    private hasNoErrors = (folder: string) =>
        [...this.list().keys()]
            .filter((path) => isTemplates(path) && path.startsWith(folder))
            .flatMap(this.errorsIn)
            .every((file) => this.brokenAtStart.has(file));
}
