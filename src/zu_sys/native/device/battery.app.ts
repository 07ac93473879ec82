import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo, methodWithReply } from 'zu_sys/native_impl/util/facade.app';

const { Battery } = Native;

export const getLevel = methodWithReply(Battery, 'getLevel');
export const isCharging = methodWithReply(Battery, 'isCharging');
export const { add: onLevelChange, remove: offLevelChange } = listenersTo(Battery, 'registerBatteryLevel', []);
export const { add: onChargingChange, remove: offChargingChange } = listenersTo(Battery, 'registerBatteryCharge', []);
