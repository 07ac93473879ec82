import * as App from './base/app';
import * as Log from './base/log';
import * as SystemInfo from './base/system_info';
import * as Accelerometer from './device/accelerometer';
import * as Battery from './device/battery';
import * as Clipboard from './device/clipboard';
import * as Compass from './device/compass';
import * as Gyroscope from './device/gyroscope';
import * as Location from './device/location';
import * as MemoryWarning from './device/memorywarning';
import * as DeviceMotion from './device/motion';
import * as Network from './device/network';
import * as DeviceOrientation from './device/orientation';
import * as QRCode from './device/qrcode';
import * as Screen from './device/screen';
import * as Vibrate from './device/vibrate';
import * as VoIPChat from './device/voipchat';
import { RecorderManager as AudioRecorder } from './media/audio_recorder';
import { Camera } from './media/camera';
import * as Image from './media/image';
import { Ad } from './platform/ad';
import * as AutoTest from './platform/auto_test';
import { Login } from './platform/login';
import { Pay } from './platform/pay';
import { Push } from './platform/push';
import { Share } from './platform/share';
import { SpecialCall } from './platform/specialcall';
import { Upload } from './platform/upload';
import * as Dialog from './ui/dialog';

/** Services of the device, and of the platform on which the game runs. */
export const Native = {
    Vibrate,
    Battery,
    Network,
    Screen,
    Ad,
    Login,
    Pay,
    Push,
    Share,
    SpecialCall,
    Upload,
    Dialog,
    Image,
    AudioRecorder,
    App,
    Log,
    AutoTest,
    Camera,
    SystemInfo,
    Accelerometer,
    Clipboard,
    Compass,
    DeviceMotion,
    DeviceOrientation,
    Gyroscope,
    Location,
    QRCode,
    MemoryWarning,
    VoIPChat,
};
