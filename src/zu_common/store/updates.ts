import { type RecordType, tableOf } from 'zu_common/gateway/util';
import { HandlerMap } from 'zu_utils/util/event';

const updates = new HandlerMap();

export const register = (type: RecordType, handler: (row: never) => unknown): void => {
    updates.add(type._$info.name, handler);
};

export const unregister = (type: RecordType, handler: (row: never) => unknown): void => {
    updates.remove(type._$info.name, handler);
};

/** Notifies the handlers of the row's table. */
export const notify = (row: object): void => {
    updates.notify(tableOf(row), row);
};
