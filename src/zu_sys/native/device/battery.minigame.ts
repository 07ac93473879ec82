import { callHost } from 'zu_sys/wx/call_host.minigame';
import { nothing } from '../silent';
import { AppName } from '../util/system';

interface Battery {
    level: number;
    isCharging: boolean;
}

const read = () => callHost<Battery>((answer) => wx.getBatteryInfo(answer));

export const getLevel = async () => {
    const battery = await read();
    const isFraction = globalThis._$platform_app_name === AppName.VVMinigame;
    return isFraction ? { ...battery, level: battery.level * 100 } : battery;
};
export const isCharging = async () => (await read()).isCharging;
export const onLevelChange = nothing;
export const offLevelChange = nothing;
export const onChargingChange = nothing;
export const offChargingChange = nothing;
