import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo, methodWithReply } from 'zu_sys/native_impl/util/facade.app';
import { NetWrokType } from '../util/enum';

export { NetWrokType } from '../util/enum';

const nameOf = (type: unknown) => Object.entries(NetWrokType).find(([, value]) => value === type)?.[0] ?? 'unknown';

const listeners = listenersTo(Native.Network, 'registerNetworkState', [], (event): [boolean, string] => {
    const { isConnected, type } = event as { isConnected: boolean; type: number };
    console.log(`onStatusChange ${JSON.stringify(event)}`);
    return [isConnected, nameOf(type)];
});

export const getType = methodWithReply(Native.Network, 'getType', (type) => {
    const name = nameOf(type);
    console.log(type, JSON.stringify(NetWrokType), name);
    return name;
});
export const onStatusChange = listeners.add;
export const offStatusChange = async (listener: typeof listeners.notify) => listeners.remove(listener);
