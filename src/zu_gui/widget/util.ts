/*
 * Turns the files of a package into registered widgets. A `.widcfg` file names the parts of each
 * widget: its configurations are merged at once, its template, class and forelet are loaded as
 * modules, and then the class registers the entry. Styles come in a separate `.kcss` file that may
 * arrive earlier or later, so whichever file is first waits in a map, under its own path, for the
 * other. Templates, configurations and sheets share one cache by full path. `addWidget` is
 * independent of loading and puts a widget into an existing element.
 */
import type { KeyFrames } from 'zu_gui/engine/animation_tools';
import type { Document } from 'zu_gui/engine/document';
import type { Element } from 'zu_gui/engine/element';
import { ZUSYS } from 'zu_sys/index';
import { parseJson, utf8Decode } from 'zu_utils/util/util';
import { paintCmd3 } from './flush';
import { Forelet } from './forelet';
import type { Painter } from './painter';
import { getRealNode } from './real_node';
import { toFun } from './tpl';
import { createVStyleWidthArr } from './virtual_style';
import {
    type CacheRecord,
    type Data,
    factory,
    getCache,
    or_register,
    type SheetValue,
    setCache,
    type Template,
    Widget,
    type WidgetFiles,
} from './widget';

export { loadCssRes } from './css_res';
export { flagMatch, parseMatch } from './match';

const MODULE = 'zu_gui/widget/util';
const { relativePath } = ZUSYS.BaseTools;

/**
 * The content of one package file: values by full path, such as `a/tips/one.cfg`.
 */
type Source = Record<string, Data>;
/**
 * Each class in `clazz` is a flat list of names and values, such as `color` followed by its four
 * numbers.
 */
type SheetFile = { clazz?: Record<string, unknown[]>; anim?: Record<string, KeyFrames> };
type Reader = (source: Source, path: string) => Data;

/** Whether templates arrive as compiled modules. */
export const scriptTpl = true;

let tplFun = (code: string, path: string): CacheRecord<Template> => ({ value: toFun(code, path), path, wpath: null });

/** Replaces the function that turns template code into a template. */
export function setTplFun(make: typeof tplFun) {
    tplFun = make;
}

/**
 * Looks up `tplFun` at each call, so a function set later also works for callers that already hold
 * `makeTpl`.
 */
export const makeTpl = (code: string, path: string) => tplFun(code, path);

// ---- modules

const withoutEnding = (path: string) => path.replace(/\.[jt]s$/, '');
const dashed = (path: string) => path.replaceAll('/', '-');

/**
 * Modules are requested without their ending: `./tips.ts` in the folder `a/tips/` becomes
 * `a/tips/tips`.
 */
async function loadModule(path: string, folder: string): Promise<[path: string, exports: Data[]]> {
    const full = withoutEnding(relativePath(path, folder));
    return [full, Object.values(await ZUSYS.Module.requireAsync(full))];
}

export async function getTpl(path: string, folder: string): Promise<CacheRecord<Template>> {
    const full = relativePath(path, folder);
    const { tpl } = await ZUSYS.Module.requireAsync(full);
    // Read after the module has loaded, so a record stored in the meantime is found. A known
    // record is filled in place, which keeps the `staticObj` that `keepStatic` may have put there.
    const known = getCache(full);
    const record = known ?? { path: full, wpath: dashed(full) };
    record.value = tpl;
    if (!known) setCache(full, record);
    return record;
}

/**
 * `Widget` itself doesn't match, because its prototype isn't an instance of itself. A module may
 * therefore export it again next to its own class.
 */
const isWidgetClass = (value: Data): value is typeof Widget =>
    typeof value === 'function' && value.prototype instanceof Widget;

/**
 * Null means that no module is named, and `load` then uses `Widget`. A module that is named but
 * has no widget class is an error.
 */
export async function getWidget(path: string | undefined, folder: string): Promise<typeof Widget | null> {
    if (!path) return null;
    const [full, exports] = await loadModule(path, folder);
    const found = exports.find(isWidgetClass);
    if (!found) throw new Error(`no widget class in ${full}`);
    return found;
}

export async function getForelet(path: string | undefined, folder: string) {
    if (!path) return null;
    const [, exports] = await loadModule(path, folder);
    // The search runs when the getter is called. Unlike a missing widget class, a missing forelet
    // isn't an error: the getter returns undefined.
    return () => exports.find((value): value is Forelet => value instanceof Forelet);
}

// ---- configurations and sheets

const readConfig: Reader = (source, path) => source[path];

const readSheet: Reader = (source, path) => {
    const file = source[path] as SheetFile | undefined;
    if (!file) return undefined;
    const sheet: SheetValue = {};
    for (const [name, styles] of Object.entries(file.clazz ?? {})) sheet[name] = createVStyleWidthArr(styles);
    // Set after the classes, so animations take the key `keyframes` even if a class has that name.
    if (file.anim) sheet.keyframes = file.anim;
    return sheet;
};

function resolveOne(path: string, folder: string, source: Source, read: Reader): CacheRecord | undefined {
    const full = relativePath(path, folder);
    const known = getCache(full);
    // A cached value wins over the one in `source`: a path that was resolved once isn't read
    // again.
    if (known?.value) return known;
    const value = read(source, full);
    // A missing file isn't cached, so a later package can still supply it.
    if (value === undefined) return undefined;
    const record = { value };
    setCache(full, record);
    return record;
}

/** Merges the given files. If several have the same key, the last one wins. */
function resolve(paths: string | string[] | undefined, folder: string, source: Source, read: Reader) {
    if (!paths) return undefined;
    if (!Array.isArray(paths)) return resolveOne(paths, folder, source, read);
    const records = paths.map((path) => resolveOne(path, folder, source, read)).filter((record) => record);
    // The merge is shallow: `{ x: 1, y: 1 }` and `{ y: 2 }` give `{ x: 1, y: 2 }`, but a nested
    // object is replaced whole. The merged record is new and isn't cached. Null means that none of
    // the listed files was found.
    return records.length ? { value: Object.assign({}, ...records.map((record) => record!.value)) } : null;
}

// ---- files as they arrive

const WIDGET = '.widget';
const TPL_CFG = '.tpl.cfg';

/** Styles (`.kcss`) of packages whose widgets (`.widcfg`) haven't been loaded yet, by path. */
const waitingSheets = new Map<string, Source>();
/** Widgets (`.widcfg`) of packages whose styles (`.kcss`) haven't been loaded yet, by path. */
const waitingWidgets = new Map<string, Source>();

function parse(bytes: Uint8Array, failure: string, path: string): Source {
    try {
        return parseJson(bytes);
    } catch {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log(failure, path, bytes.length, utf8Decode(bytes));
        // A broken file counts as an empty package, so the callers go on without widgets or styles
        // from it.
        return {};
    }
}

/**
 * Stores the static part of a template, usually before `getTpl` has loaded its function; `getTpl`
 * later adds the value to the same record.
 */
function keepStatic(path: string, staticObj: unknown) {
    const record = getCache(path);
    if (record) record.staticObj = staticObj;
    else setCache(path, { path, wpath: dashed(path), staticObj });
}

const widgetsIn = (source: Source) =>
    Object.entries(source)
        .filter(([key]) => key.endsWith(WIDGET))
        .map(([key, files]) => {
            // `a/tips/tips.widget` gives the name `a-tips-tips` and the folder `a/tips/`. Both
            // handlers derive the name here, so they reach the same entry.
            const name = dashed(key.slice(0, -WIDGET.length));
            return {
                entry: or_register(name),
                files: files as WidgetFiles,
                folder: key.slice(0, key.lastIndexOf('/') + 1),
            };
        });

type Declared = ReturnType<typeof widgetsIn>[number];

async function load({ entry, files, folder }: Declared) {
    // `widget` is preferred to `js`, and the same module also serves as the forelet's unless
    // `forelet` names another.
    const own = files.widget ?? files.js;
    await Promise.all([
        getTpl(files.tpl, folder).then((tpl) => {
            entry.tpl = tpl;
        }),
        getWidget(own, folder).then((found) => {
            const proto = found ?? Widget;
            entry.widget = () => new proto();
            entry.proto = proto;
        }),
        getForelet(files.forelet ?? own, folder).then((forelet) => {
            entry.forelet = forelet;
        }),
    ]);
    // Runs after all three parts are set, since it needs `proto` and passes on the whole entry. If
    // one part fails to load, the widget isn't registered and the error reaches the caller of the
    // handler.
    entry.proto!.register(entry);
}

async function takeWidgets(path: string, bytes: Uint8Array) {
    const source = parse(bytes, 'parse widcfg fail:', path);
    const sheetPath = path.replace('.widcfg', '.kcss');
    const sheets = waitingSheets.get(sheetPath);
    // Only a package that has a style file waits for it. Styles that came first are used now and
    // leave the map; otherwise the widgets are kept for `takeSheets`. This happens before the
    // first await, so styles that arrive during loading find them.
    if (ZUSYS.Depend.getFile(sheetPath)) {
        waitingSheets.delete(sheetPath);
        if (!sheets) waitingWidgets.set(path, source);
    }
    for (const [key, value] of Object.entries(source)) {
        if (key.endsWith(TPL_CFG)) keepStatic(key.slice(0, -'.cfg'.length), value);
    }
    const declared = widgetsIn(source);
    for (const { entry, files, folder } of declared) {
        // If no configuration is found, the entry keeps the one it had.
        entry.config = resolve(files.cfg, folder, source, readConfig) ?? entry.config;
        if (sheets) entry.sheet = resolve(files.css, folder, sheets, readSheet) ?? undefined;
        entry.widcfg = files;
        entry.wPath = folder;
    }
    // Everything that can be set without loading is already on the entries, so it is there when
    // `load` registers them.
    await Promise.all(declared.map(load));
}

async function takeSheets(path: string, bytes: Uint8Array) {
    const sheets = parse(bytes, 'parse kcss fail, file:', path);
    const widgetsPath = path.replace('.kcss', '.widcfg');
    const source = waitingWidgets.get(widgetsPath);
    if (!source) {
        waitingSheets.set(path, sheets);
        return;
    }
    waitingWidgets.delete(widgetsPath);
    for (const { entry, files, folder } of widgetsIn(source)) {
        // The widget may be registered by now; its entry gets the sheet afterwards.
        entry.sheet = resolve(files.css, folder, sheets, readSheet) ?? undefined;
    }
}

type CssListener = (path: string) => Document | undefined;
const cssListeners: CssListener[] = [];

/** Adds a listener that chooses the document for a class sheet. The first document that is returned gets the sheet. */
export const registerCssListener = (listener: CssListener) => cssListeners.push(listener);

function documentFor(path: string, usual: Document): Document {
    // Listeners are asked in the order in which they were added, and those after the first match
    // aren't called.
    for (const listener of cssListeners) {
        const document = listener(path);
        if (document) return document;
    }
    return usual;
}

/** Registers the widgets and styles of the packages that are already loaded, and of all later ones. */
export async function registerHandler(document: Document) {
    await Promise.all([
        ZUSYS.setCfgHandler('dcss', async (path, bytes) => documentFor(path, document).registerDcss(bytes)),
        ZUSYS.setCfgHandler('widcfg', takeWidgets),
        ZUSYS.setCfgHandler('kcss', takeSheets),
    ]);
}

/** Creates a widget and adds it to an element. */
export function addWidget(element: Element, name: string, painter: Painter, props?: Data): Widget | undefined {
    const widget = factory(name, painter);
    if (!widget) return undefined;
    if (props) widget.setProps(props);
    const holder = painter.document.createElement('div')!;
    // The widget is painted under a separate element that isn't attached to the page here; its
    // root then moves to `element`. The widget's `parentNode` stays this holder.
    widget.parentNode = { desc: { tag: 'div' }, realNode: holder } as Widget['parentNode'];
    widget.paint();
    const root = getRealNode(widget.tree);
    // A widget whose tree doesn't lead to a single root element is still returned, but nothing is
    // added to `element`.
    if (root) paintCmd3(element, 'appendChild', [root]);
    return widget;
}
