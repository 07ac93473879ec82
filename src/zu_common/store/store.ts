import { GateWay } from 'zu_common/gateway/index';
import { type RecordType, tableOf } from 'zu_common/gateway/util';
import { HandlerMap } from 'zu_utils/util/event';
import { initLocalStore } from './local_store';

const updates = new HandlerMap();

export const initStore = (): Promise<void> => initLocalStore('localStore', 'game');

/** The role's row of a server table, from the local mirror. */
export const find = <T extends object>(type: RecordType<T>): T | undefined => GateWay.getData(type);

export const register = (type: RecordType, handler: (row: never) => unknown): void => {
    updates.add(type._$info.name, handler);
};

export const unregister = (type: RecordType, handler: (row: never) => unknown): void => {
    updates.remove(type._$info.name, handler);
};

/** Tells everybody who follows the row's table. */
export const notify = (row: object): void => {
    updates.notify(tableOf(row), row);
};

/** A deep copy of what JSON can say. */
export const depCopy = <T>(value: T): T => JSON.parse(JSON.stringify(value));
