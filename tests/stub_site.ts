import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { FileService } from '../server/files/service';
import { type RequestHandler, Web } from '../server/web';
import { assemble } from '../tools/build/site';

const define = (name: string, body: string) =>
    `_$zu.define("${name}", ["require", "exports", "module"], (require, exports) => { ${body} });`;

/** Files of packages whose start-up functions record that they were called. */
export const stubPackages: Record<string, string> = {
    'zu_utils/zu_utils.js': define('zu_utils/main', `exports.init_zu_utils = () => { calls.push('utils'); };`),
    'zu_gui/zu_gui.js': define(
        'zu_gui/main',
        `exports.init = async (canvas, size) => {
            await new Promise((done) => setTimeout(done, 50));
            calls.push('gui ' + canvas.tagName + ' ' + size);
        };`,
    ),
    'app_a/app_a.js': define(
        'app_a/util/setup',
        `exports.init = () => { calls.push('setup'); document.getElementById('logo').remove(); };`,
    ),
    'zu_common/a.jcfg': '{}',
    'zu_common/b.jcfg': '{}',
    'app_a/picture.png': 'read only when it is asked for',
};

class RecordingWeb extends Web {
    /** URLs of the requests since the last `takeRequests`. */
    readonly urls: string[] = [];

    override onRequest(prefix: string, handler: RequestHandler) {
        super.onRequest(prefix, (request, response) => {
            this.urls.push(request.url ?? '');
            return handler(request, response);
        });
    }
}

/** Server of the real page and system layer, but with a test's own packages. It records all requests. */
export class StubSite {
    address = '';
    private readonly root = mkdtempSync(join(tmpdir(), 'school-'));
    private readonly web = new RecordingWeb();
    private version = 0;

    /** `built` is the address of the complete game, from which the page and system layer are copied. */
    static async open(built: string) {
        const site = new StubSite();
        const page = await (await fetch(built)).text();
        const scripts = [...page.matchAll(/([\w./]+\.js)\?/g)].map(([, path]) => path);
        const system: Record<string, string> = { 'index.html': page };
        for (const path of scripts) system[path] = await (await fetch(`${built}/${path}`)).text();
        site.write('system', system);
        await site.publish(stubPackages);
        const service = new FileService(join(site.root, 'site'));
        service.start(site.web);
        site.address = await site.web.listen('127.0.0.1', 0);
        return site;
    }

    /** Returns the requests since the last call, without their random numbers. */
    takeRequests() {
        return this.web.urls.splice(0).map((url) => url.replace(/\?0\.\d+$/, ''));
    }

    /** Replaces the packages, as a new version of the game does. */
    async publish(files: Record<string, string>) {
        const folder = `packages${this.version++}`;
        this.write(folder, files);
        await assemble([join(this.root, 'system'), join(this.root, folder)], join(this.root, 'site'));
    }

    async close() {
        await this.web.close();
        rmSync(this.root, { recursive: true, force: true });
    }

    private write(folder: string, files: Record<string, string>) {
        for (const [path, text] of Object.entries(files)) {
            const file = join(this.root, folder, path);
            mkdirSync(dirname(file), { recursive: true });
            writeFileSync(file, text);
        }
    }
}
