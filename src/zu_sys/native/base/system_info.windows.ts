import { describePage } from '../util/system';

export { AppName, BenchLevel, readUserAgent, type SystemInfo } from '../util/system';

export const getSystemInfoSys = () =>
    describePage({ width: innerWidth, height: innerHeight, pixelRatio: 1, colorDepth: 24 });
export const getSystemInfo = async () => getSystemInfoSys();
export const getVersionName = async () => '';
export const getDeviceID = async () => '';
