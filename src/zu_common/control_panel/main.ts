/*
 * Keeps the list of entries that modules register, and shows it in a window once `Init` has run.
 * Registering only appends to `baseJson`; the window gets the list when it opens and again on each
 * refresh. A feed replaces the data in its entry and then calls `update`, which limits how often
 * the window is repainted. Closing the window clears `isActive`, and calling `Init` again shows
 * the same window.
 */
import type { Document } from 'zu_gui/engine/document';
import type { Root } from 'zu_gui/root/root';
import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';
import type { PanelBase } from './component/panel_base';
import { FPS } from './fps';
import { GUIControloPanel } from './gui_control_panel/main';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'zu_common/control_panel/main': typeof import('zu_common/control_panel/main');
    }
}

export type Data = unknown;

/** Properties of an entry. Its widget also stores state in them, such as `btn`. */
export interface EntryProps {
    /**
     * Set by `add` to the name of the tab.
     */
    baseType: string;
    title: string;
    data?: Data;
    func?: (...args: never[]) => unknown;
    funcNames?: string[];
    /**
     * Matches `funcNames` by position.
     */
    funcs?: (() => void)[];
    parmTypes?: string[];
    codeTpl?: string;
    btn?: boolean | Map<number, boolean>;
}

/**
 * `kind` must be a key of `widgetNames`, where the window looks up the widget.
 */
export type Entry = [tab: string, kind: string, props: EntryProps];
export type Feed = (data: Data) => void;

/**
 * The name appears twice: 'button' gives 'zu_common-control_panel-component-button-button'.
 */
const component = (name: string) => `zu_common-control_panel-component-${name}-${name}`;

/** Widgets by kind of entry. */
export const widgetNames: Record<string, string> = {
    JSONDisplay: component('json_display'),
    JSONUpdatePassive: component('json_update_passive'),
    JSONUpdateInitiative: component('json_update_initiative'),
    Button: component('button'),
    FunctionCallWithParameter: component('function_call_with_parameter'),
    Code: component('code'),
};

const FRAME = 'zu_common-control_panel-component-panel_base';

/**
 * Developer panel: shows data of the running game and turns parts of it on and off. Any module can add entries, even
 * while the panel is closed.
 */
export class ControlPanel {
    /**
     * Grows only. The window and the browser's console get this same array, not a copy.
     */
    static readonly baseJson: Entry[] = [];
    /** Minimum time between two refreshes by `update`, in milliseconds. */
    static readonly REFRESH_TIME = 500;
    /** Root widget of the panel's own document. */
    static root?: Root;
    /**
     * Also true after a first `Init` that disabled the panel, which makes that choice final.
     */
    static isInited = false;
    /**
     * True even before a window exists, so `update` has to check `frame` as well.
     */
    static isActive = true;
    private static isEnabled = true;
    private static frame?: PanelBase;
    private static lastRefresh = 0;

    /**
     * Only the first call sets up the panel and decides whether it is enabled. Later calls ignore
     * both arguments and show it again.
     */
    static Init(document: Document, enabled = true) {
        if (ControlPanel.isInited) {
            ControlPanel.show();
            return;
        }
        ControlPanel.isInited = true;
        ControlPanel.isEnabled = enabled;
        if (!enabled) return;
        const fit = ZUSYS.Env.get<Record<string, unknown>>('adaptiveResult');
        // Written into the shared environment object itself, so that it shows up in the 'Adapter'
        // entry.
        fit.pixelRatio = document.pixelRatio;
        ControlPanel.frame = ControlPanel.root?.open(FRAME, ControlPanel.content) as PanelBase;
        ControlPanel.frame.onClose = () => {
            // Must come before `update`, which then publishes the entries instead of repainting a
            // closed window.
            ControlPanel.isActive = false;
            ControlPanel.update();
        };
        ControlPanel.registJSON('Info', 'Adapter', fit);
        FPS.Init(ControlPanel.registInterfacePassive('Performance', 'FPS', FPS.getFormatStr()));
        ControlPanel.registCodeTpl('Console', 'Code ', '');
        GUIControloPanel.Init(document);
        // The window groups its entries when it receives properties, so those added since it was
        // opened need this call to appear.
        ControlPanel.update();
    }

    /**
     * `closeCall` also runs `onClose`, so the entries are published here too.
     */
    static hidden() {
        ControlPanel.isActive = false;
        if (ControlPanel.isEnabled) ControlPanel.frame?.closeCall();
    }

    /**
     * Refreshes the panel, at most once per `REFRESH_TIME`. After the panel has been closed, the browser's console can
     * read the entries from `control_panel_data`.
     */
    static update() {
        const { frame, isActive, isEnabled, baseJson, REFRESH_TIME } = ControlPanel;
        if (!isActive || !isEnabled) {
            Object.assign(globalThis, { control_panel_data: baseJson });
            return;
        }
        const time = now();
        // Exactly 500 ms is still too early. A skipped refresh is not made up for by a timer: the
        // data waits in its entry for the next `update` or `show`.
        if (!frame || time - ControlPanel.lastRefresh <= REFRESH_TIME) return;
        ControlPanel.lastRefresh = time;
        frame.updateProps(ControlPanel.content);
        frame.paint();
    }

    // ---- entries

    static registJSON(tab: string, title: string, data: Data) {
        ControlPanel.add(tab, 'JSONDisplay', { title, data });
    }

    /** Returns a function that replaces the data. */
    static registInterfacePassive(tab: string, title: string, data: Data): Feed {
        // The same object that is in `baseJson`, so replacing its `data` is enough for the next
        // refresh to find it, even if the panel is closed now.
        const props = ControlPanel.add(tab, 'JSONUpdatePassive', { title, data });
        return (fresh) => {
            props.data = fresh;
            ControlPanel.update();
        };
    }

    static registInterfaceInitiative(tab: string, title: string, data: Data, func: () => Data) {
        ControlPanel.add(tab, 'JSONUpdateInitiative', { title, data, func });
    }

    /**
     * The window repaints on the next `update`, not on registration.
     */
    static registFunction(tab: string, title: string, func: () => void) {
        ControlPanel.add(tab, 'Button', { title, func });
    }

    static registFunctions(tab: string, title: string, funcNames: string[], funcs: (() => void)[]) {
        ControlPanel.add(tab, 'Button', { title, funcNames, funcs });
    }

    static registFunctionWithParameter(
        tab: string,
        title: string,
        func: (values: unknown[]) => void,
        parmTypes: string[],
    ) {
        ControlPanel.add(tab, 'FunctionCallWithParameter', { title, func, parmTypes });
    }

    static registCodeTpl(tab: string, title: string, codeTpl: string) {
        ControlPanel.add(tab, 'Code', { title, codeTpl });
    }

    private static add(tab: string, kind: string, props: Omit<EntryProps, 'baseType'>): EntryProps {
        // A new object: callers must change the returned entry, since changes to `props` itself
        // don't reach the list.
        const entry = { baseType: tab, ...props };
        ControlPanel.baseJson.push([tab, kind, entry]);
        return entry;
    }

    /**
     * Skips the time limit of `update`, so data that arrived while the panel was closed appears at
     * once.
     */
    private static show() {
        ControlPanel.isActive = true;
        if (!ControlPanel.isEnabled || !ControlPanel.frame) return;
        ControlPanel.frame.hiddenFlag = false;
        ControlPanel.frame.visible();
        ControlPanel.frame.updateProps(ControlPanel.content);
        ControlPanel.frame.paint();
    }

    /**
     * Leaves out `tab`, so a refresh keeps the tab that the user has chosen.
     */
    private static get content() {
        return { list: ControlPanel.baseJson, widgetNames };
    }
}
