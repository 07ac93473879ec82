import { ZUSYS } from 'zu_sys/index';
import { BlobType, createURL, revokeURL } from 'zu_sys/net/bloburl';
import { RES_BLOB } from 'zu_utils/res/kinds';
import { ResTab } from 'zu_utils/res/res_mgr';
import { reportFailure } from 'zu_utils/util/failure';
import { addCssNode, loadCssNode } from './html';

const MODULE = 'zu_gui/widget/css_res';
const REFERENCE = /url\(\s*([^'":)\s]+)\s*\)/g;

type Files = ReadonlyMap<string, Uint8Array<ArrayBuffer>>;

const endingOf = (path: string) => path.slice(path.lastIndexOf('.') + 1);

/** Returns the address of a file that a sheet refers to, or undefined if it can't be loaded. */
async function addressOf(path: string, files: Files, table: ResTab): Promise<string | undefined> {
    const type = BlobType[endingOf(path)] ?? 'application/octet-stream';
    const bytes = files.get(path);
    try {
        if (bytes) return (table.get(RES_BLOB, path) ?? table.createRes(path, RES_BLOB, createURL(bytes, type))).link;
        return (await table.load(RES_BLOB, path, [type])).link;
    } catch (error) {
        reportFailure(MODULE, error);
        return undefined;
    }
}

async function addSheet(path: string, files: Files, table: ResTab) {
    const text = ZUSYS.UTF8.utf8Decode(files.get(path)!);
    const folder = path.slice(0, path.lastIndexOf('/') + 1);
    const names = new Set(Array.from(text.matchAll(REFERENCE), ([, name]) => name));
    const addresses = new Map<string, string | undefined>();
    const find = async (name: string) => {
        const full = ZUSYS.BaseTools.relativePath(name, folder);
        addresses.set(name, await addressOf(full, files, table));
    };
    await Promise.all([...names].map(find));
    addCssNode(
        text.replace(REFERENCE, (_, name: string) => {
            const address = addresses.get(name);
            return address ? `url(${address})` : '';
        }),
    );
}

/** Adds the style sheets among the files to the page. The returned table holds the files that "rcss" sheets use. */
export function loadCssRes(files: Files, callback: () => void): ResTab {
    const table = new ResTab();
    const paths = [...files.keys()];
    for (const path of paths.filter((one) => endingOf(one) === 'css')) {
        const url = createURL(files.get(path)!, 'text/css');
        loadCssNode(url, () => revokeURL(url));
    }
    const sheets = paths.filter((one) => endingOf(one) === 'rcss').map((path) => addSheet(path, files, table));
    if (sheets.length) Promise.all(sheets).then(callback, (error) => reportFailure(MODULE, error));
    else callback();
    return table;
}
