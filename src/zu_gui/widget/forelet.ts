import { HandlerTable } from 'zu_utils/util/event';
import { set } from 'zu_utils/util/task_mgr';
import { TaskType } from 'zu_utils/util/task_pool';
import type { Data, Widget } from './widget';

const PAINT_PRIORITY = 900000;

/** Whether a repaint is pending, and whether it recreates the elements. */
export enum DataState {
    init = 0,
    reset_false = 1,
    reset_true = 2,
}

type Listener = (event: string, widget: Widget) => void;

/** Holds the existing widgets of a module and provides the state that they share. */
export class Forelet extends HandlerTable {
    widgets: Widget[] = [];
    listener: Listener | null = null;
    _data: Data = {};
    _dataState = DataState.init;
    private args = [this];

    addWidget(widget: Widget) {
        this.listener?.('add', widget);
        widget.setState(this._data);
        this.widgets.push(widget);
    }

    eventWidget(widget: Widget, type: string) {
        this.listener?.(type, widget);
    }

    removeWidget(widget: Widget) {
        const index = this.widgets.indexOf(widget);
        if (index < 0) return;
        const last = this.widgets.pop()!;
        if (last !== widget) this.widgets[index] = last;
        this.listener?.('remove', widget);
    }

    getWidget<T extends Widget = Widget>(name: string) {
        return this.widgets.find((widget) => widget.name === name) as T | undefined;
    }

    /**
     * Sets the state of all widgets and repaints them: immediately with `now`, otherwise soon and only once for several
     * calls.
     */
    paint(data: Data, reset?: boolean, now?: boolean) {
        const waiting = this._dataState;
        this._data = data;
        this._dataState = reset || waiting === DataState.reset_true ? DataState.reset_true : DataState.reset_false;
        if (now) repaint(this);
        else if (waiting !== DataState.init) return;
        else if (this.widgets.length) set(repaint, this.args, PAINT_PRIORITY, TaskType.SYNC);
        else this._dataState = DataState.init;
    }
}

function repaint(forelet: Forelet) {
    const { _data: data, _dataState: state } = forelet;
    forelet._dataState = DataState.init;
    // A widget may have been removed by the paint of another one.
    for (const widget of [...forelet.widgets]) {
        if (!forelet.widgets.includes(widget)) continue;
        widget.setState(data);
        widget.paint(state === DataState.reset_true);
    }
}
