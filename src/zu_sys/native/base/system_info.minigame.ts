import type { HostSystemInfo } from 'zu_sys/host/minigame';
import { callHost } from 'zu_sys/wx/call_host.minigame';
import { AppName, BenchLevel, hasWebAssembly, type SystemInfo } from '../util/system';

export { AppName, BenchLevel, readUserAgent, type SystemInfo } from '../util/system';

const speedOfPhone: [model: RegExp, BenchLevel][] = [
    [/^iphone (se|[1-7](?!\d))/i, BenchLevel.Low],
    [/^iphone (x(?![rs])|8(?!\d))/i, BenchLevel.Middle],
    [/^iphone /i, BenchLevel.High],
];

const speedOfBenchmark = (mark = -1) => {
    if (mark === -1) return BenchLevel.Unkown;
    if (mark <= 0) return BenchLevel.CantRun;
    if (mark <= 18) return BenchLevel.Low;
    return mark <= 22 ? BenchLevel.Middle : BenchLevel.High;
};

const speedOf = ({ model, benchmarkLevel }: HostSystemInfo) => {
    if (!hasWebAssembly()) return BenchLevel.CantRun;
    return speedOfPhone.find(([phone]) => phone.test(model))?.[1] ?? speedOfBenchmark(benchmarkLevel);
};

const readInfo = (info: HostSystemInfo): SystemInfo => {
    const { screenWidth, screenHeight, safeArea } = info;
    const app = globalThis._$platform_app_name as AppName;
    return {
        brand: info.brand,
        model: info.model,
        screenWidth,
        screenHeight,
        statusBarHeight: info.statusBarHeight,
        language: info.language,
        system: info.system,
        platform: info.platform,
        cameraAuthorized: info.cameraAuthorized ?? false,
        locationAuthorized: info.locationAuthorized ?? false,
        microphoneAuthorized: info.microphoneAuthorized ?? false,
        notificationAuthorized: info.notificationAuthorized ?? false,
        bluetoothEnabled: info.bluetoothEnabled ?? false,
        locationEnabled: info.locationEnabled ?? false,
        wifiEnabled: info.wifiEnabled ?? false,
        safeArea: {
            left: safeArea?.left || 0,
            right: safeArea?.right || screenWidth,
            top: safeArea?.top || 0,
            bottom: safeArea?.bottom || screenHeight,
            width: safeArea?.width || screenWidth,
            height: safeArea?.height || screenHeight,
        },
        pixelRatio: app === AppName.VVMinigame ? 1 : info.pixelRatio,
        app,
        device: 'mobile',
        benchLevel: speedOf(info),
        colorDepth: 24,
    };
};

export const getSystemInfoSys = () => readInfo(wx.getSystemInfoSync());
export const getSystemInfo = async () => readInfo(await callHost<HostSystemInfo>((answer) => wx.getSystemInfo(answer)));
export const getVersionName = async () => '';
export const getDeviceID = async () => '';
