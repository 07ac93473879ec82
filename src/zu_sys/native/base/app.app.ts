import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask, listenersTo, tell } from 'zu_sys/native_impl/util/facade.app';
import { nothing } from '../silent';
import { followPictures, lifeEvent } from './life';

const { App } = Native;

export const exitApp = () => void tell(App, 'exitApp')();
export const triggerGC = nothing;
export const getPackageName = ask(App, 'getPackageName', String);
export const getFlavorName = ask(App, 'getFlavorName', String);
export const getVersionName = ask(App, 'getVersionName', String);
export const getVersionCode = ask(App, 'getVersionCode', Number);

/** They hear "onPause", "onResume" and "onDestroy". */
const life = listenersTo(App, 'registerAppLifeListener', [], (event) => lifeEvent(event as string));
followPictures(life);

export const { add: registerAppLifeListener, remove: unregisterAppLifeListener } = life;
