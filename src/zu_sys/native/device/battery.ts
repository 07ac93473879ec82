import { never, nothing } from '../silent';

export const getLevel = never;
export const isCharging = never;
export const onLevelChange = nothing;
export const offLevelChange = nothing;
export const onChargingChange = nothing;
export const offChargingChange = nothing;
