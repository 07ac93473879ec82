import { screenSize } from '../../render/frame';
import { canRun, describePage } from '../util/system';

export { AppName, BenchLevel, readUserAgent, type SystemInfo } from '../util/system';

export const getSystemInfoSys = () =>
    describePage({ ...screenSize(), pixelRatio: devicePixelRatio, colorDepth: screen.colorDepth }, canRun());
export const getSystemInfo = async () => getSystemInfoSys();
export const getVersionName = async () => '';
export const getDeviceID = async () => '';
