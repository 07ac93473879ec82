import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask, listenersTo } from 'zu_sys/native_impl/util/facade.app';

const { Battery } = Native;

export const getLevel = ask(Battery, 'getLevel');
export const isCharging = ask(Battery, 'isCharging');
export const { add: onLevelChange, remove: offLevelChange } = listenersTo(Battery, 'registerBatteryLevel', []);
export const { add: onChargingChange, remove: offChargingChange } = listenersTo(Battery, 'registerBatteryCharge', []);
