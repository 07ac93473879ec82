import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo } from 'zu_sys/native_impl/util/facade.app';

export const { add: register, remove: unregister } = listenersTo(Native.Compass, 'register', []);
