import { Native } from 'zu_sys/native_impl/core/index.app';
import { sensor } from 'zu_sys/native_impl/util/facade.app';

export const { register, unregister } = sensor(Native.Gyroscope);
