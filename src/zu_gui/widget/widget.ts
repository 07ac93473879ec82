import type { KeyFrames } from 'zu_gui/engine/animation_tools';
import type { Document } from 'zu_gui/engine/document';
import { ZUSYS } from 'zu_sys/index';
import { HandlerTable } from 'zu_utils/util/event';
import { reportFailure } from 'zu_utils/util/failure';
import { setValue } from 'zu_utils/util/util';
import type { Forelet } from './forelet';
import type { InsertPosition, VNode } from './node';
import type { Painter } from './painter';

const MODULE = 'zu_gui/widget/widget';

// biome-ignore lint/suspicious/noExplicitAny: each screen defines the type of its own data
export type Data = any;

/** Renders a widget as virtual nodes. */
export type Template = (config: Data, props: Data, state: Data, widget: Widget) => VNode;

/** Value of one loaded file, or of several merged ones. `wpath` is the path with "-" in place of "/". */
export interface CacheRecord<T = Data> {
    value?: T;
    path?: string;
    wpath?: string | null;
    staticObj?: unknown;
}

/** The styles of a widget's classes by name, and its keyframes. */
export type SheetValue = { keyframes?: Record<string, KeyFrames> } & Record<string, unknown>;

/** The paths of the files that make up a widget. */
export interface WidgetFiles {
    tpl: string;
    widget?: string;
    js?: string;
    forelet?: string;
    cfg?: string | string[];
    css?: string | string[];
}

export type WidgetClass = { new (): Widget; register(entry: WidgetEntry): void };

/** Everything that is registered for a widget's name. */
export class WidgetEntry {
    sheetHash?: number;

    constructor(
        public name: string,
        public widget: (() => Widget) | null = null,
        public tpl: CacheRecord<Template> | null = null,
        public proto: WidgetClass | null = null,
        public sheet?: CacheRecord<SheetValue>,
        public config?: CacheRecord,
        public forelet?: (() => Forelet | undefined) | null,
        public widcfg?: WidgetFiles,
        public wPath?: string,
    ) {}
}

/** A unit of the GUI, such as a screen. Its template turns configuration, props and state into elements. */
export class Widget<Props = Data, State = Data> extends HandlerTable {
    /** Set by the code that places or opens the widget, or by the widget itself. */
    props: Props = {} as Props;
    /** Set by the forelet or by the widget itself. */
    state: State = {} as State;
    children: Widget[] = [];
    name!: string;
    tpl?: CacheRecord<Template>;
    config?: CacheRecord;
    r_sheet?: CacheRecord<SheetValue>;
    forelet?: Forelet;
    painter?: Painter;
    tree?: VNode | null;
    /** The node that places the widget. */
    parentNode?: VNode | null;
    /** Position at which the widget is being created; only set during that time. */
    context?: InsertPosition | null;
    isPaint = false;
    inDomTree = false;
    /** Set when the widget was destroyed. It can't be painted any more. */
    isGone = false;

    private endings: (() => void)[] = [];

    /** Callbacks of a pop-up to its opener. `ok` and `cancel` also close it. */
    ok?: ((result?: Data) => void) | null;
    cancel?: ((result?: Data) => void) | null;
    process?: ((result?: Data) => void) | null;
    $ok?: ((result?: Data) => void) | null;
    $cancel?: ((result?: Data) => void) | null;
    $process?: ((result?: Data) => void) | null;

    /** Called with the registry entry of each widget that uses this class. */
    static register(_entry: WidgetEntry) {}

    get vdocument(): Document {
        return (this.painter?.document ?? null) as Document;
    }

    /** Called once, after the first props were set and before there are any elements. */
    create() {
        this.forelet?.addWidget(this);
    }

    /** Called when the elements have been created for the first time. */
    firstPaint() {
        this.forelet?.eventWidget(this, 'firstPaint');
    }

    /** Called when the widget is removed and won't be reused. Returns false if it has no template. */
    destroy(): boolean {
        if (!this.tpl) return false;
        this.forelet?.removeWidget(this);
        return true;
    }

    /**
     * Registers a function that is called when the widget is destroyed, for example to stop a timer or remove a
     * listener.
     */
    atEnd(action: () => void) {
        this.endings.push(action);
    }

    /** Calls the functions that were passed to `atEnd`. */
    runEndings() {
        for (const action of this.endings.splice(0)) {
            try {
                action();
            } catch (error) {
                reportFailure(MODULE, error);
            }
        }
    }

    attach(_arg?: unknown) {}

    beforeUpdate() {
        this.forelet?.eventWidget(this, 'update');
    }

    afterUpdate() {}

    detach() {}

    getSheet() {
        return this.r_sheet?.value;
    }

    getConfig() {
        return this.config?.value;
    }

    getProps() {
        return this.props;
    }

    setProps(props: Props, _old?: Props) {
        this.props = props;
    }

    /** Changes some of the props. Keys with dots change nested values. */
    updateProps(props?: Partial<Props> | Record<string, unknown>, _old?: Props) {
        for (const [key, value] of Object.entries(props ?? {})) setValue(this.props as object, key, value);
    }

    getState() {
        return this.state;
    }

    setState(state: State) {
        this.state = state;
    }

    /** Updates the elements to the current data. With `reset`, they are created again. */
    paint(reset?: boolean) {
        this.isPaint = true;
        this.painter?.paintWidget(this, reset);
    }
}

const widgetMap = new Map<string, WidgetEntry>();
const cacheMap = new Map<string, CacheRecord>();
Object.assign(globalThis, { widgetMap, cacheMap });

type MetaListener = (event: 'register', entry: WidgetEntry) => void;
const metaListeners: MetaListener[] = [];

export function register(
    name: string,
    widget: (() => Widget) | null | undefined,
    tpl: CacheRecord<Template> | null,
    proto: WidgetClass = Widget,
    sheet?: CacheRecord<SheetValue>,
    config?: CacheRecord,
    forelet?: (() => Forelet | undefined) | null,
    widcfg?: WidgetFiles,
    wPath?: string,
): WidgetEntry | undefined {
    const old = widgetMap.get(name);
    const make = widget ?? (() => new Widget());
    const entry = new WidgetEntry(name, make, tpl, proto, sheet, config, forelet, widcfg, wPath);
    widgetMap.set(name, entry);
    if (old) {
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('widget already register, name:', name);
        return old;
    }
    proto.register(entry);
    for (const listener of metaListeners) listener('register', entry);
    return undefined;
}

/** Returns the entry of a name. A new entry is completed when the widget's files have been loaded. */
export function or_register(name: string): WidgetEntry {
    let entry = widgetMap.get(name);
    if (!entry) {
        entry = new WidgetEntry(name);
        widgetMap.set(name, entry);
    }
    return entry;
}

export const lookup = (name: string) => widgetMap.get(name);
export const list = () => [...widgetMap.values()];
export const unregister = (name: string) => widgetMap.delete(name);

/** Creates a widget by name. The caller sets its props and calls `create`. */
export function factory(name: string, painter?: Painter): Widget | undefined {
    const entry = widgetMap.get(name);
    if (!entry) return undefined;
    if (!entry.widget) throw new Error(`widget isn't loaded yet, name: ${name}`);
    const widget = entry.widget();
    widget.name = entry.name;
    if (entry.sheet) widget.r_sheet = entry.sheet;
    if (entry.tpl) widget.tpl = entry.tpl;
    if (entry.config) widget.config = entry.config;
    if (entry.forelet) widget.forelet = entry.forelet();
    widget.painter = painter;
    return widget;
}

/** "item$" is the widget "item" in the folder of `base`; each further "$" goes up one folder. */
export function relative(name: string, base: string): string {
    if (!name.endsWith('$')) return name;
    const own = name.replace(/\$+$/, '');
    let end = base.endsWith('/') ? base.length : base.lastIndexOf('-') + 1;
    for (let ups = name.length - own.length; ups > 1; ups--) end = base.lastIndexOf('-', end - 2) + 1;
    return base.slice(0, end) + own;
}

export const getCache = (path: string) => cacheMap.get(path);
export const setCache = (path: string, record: CacheRecord) => cacheMap.set(path, record);
export const deleteCache = (path: string) => cacheMap.delete(path);

export const addMetaListener = (listener: MetaListener) => metaListeners.push(listener);

export function delMetaListener(listener: MetaListener) {
    const index = metaListeners.indexOf(listener);
    if (index >= 0) metaListeners.splice(index, 1);
}
