import { GateWay } from 'zu_common/gateway/index';
import type { RecordType } from 'zu_common/gateway/util';
import { initLocalStore } from './local_store';

export { notify, register, unregister } from './updates';

export const initStore = (): Promise<void> => initLocalStore('localStore', 'game');

/** Returns the role's row of a server table from the local copy. */
export const find = <T extends object>(type: RecordType<T>): T | undefined => GateWay.getData(type);

/** Returns a deep copy of a value that JSON can represent. */
export const depCopy = <T>(value: T): T => JSON.parse(JSON.stringify(value));
