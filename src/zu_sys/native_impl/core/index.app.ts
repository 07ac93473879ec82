/*
 * Describes the wrapper app's interface as one table, from which the rest of the program takes its
 * services. Each entry names a class in the app and gives the parameter kinds of its methods in
 * order. Modules such as those for login or sharing pick a service from `Native` and wrap its
 * methods in functions with friendlier arguments. Class names, method names and parameter order
 * are a contract with the app, so they can't be changed on this side alone. Names also matter to
 * `NativeHook.call`, which keeps callbacks for repeated answers only if a method begins with
 * "regist" or "on".
 */
import { Audio } from './audio.app';
import { NativeHook } from './nativehook.app';
import { Pay } from './payment.app';
import { ownedService, service } from './service.app';

/**
 * Short names for the parameter kinds keep the table readable. `NativeHook.checkParams` compares
 * them by `typeof` and demands the exact number of arguments: `play: [N]` accepts 20 but neither
 * '20' nor an empty list, and `joinVideoRoom` needs all six. The lists can't mark a parameter as
 * optional, so wrappers fill in defaults first. `ANY` is checked as 'object', which admits arrays
 * and null but no strings or numbers. Structured data for payments, shares and uploads is listed
 * as `S`, because its wrappers turn it into JSON text before the call.
 */
const { FuntionParameNumber: N, FuntionParameBoolean: B, FuntionParameString: S, FuntionParameAny: ANY } = NativeHook;

/** Services of the wrapper app. Each lists the methods that return a result or report events, then the others. */
export const Native = {
    Vibrate: service('Vibrate', {}, { play: [N] }),
    Battery: service(
        'Battery',
        { getLevel: [], isCharging: [], registerBatteryLevel: [], registerBatteryCharge: [] },
        { unRegisterBatteryLevel: [], unRegisterBatteryCharge: [] },
    ),
    Network: service('Network', { getType: [], registerNetworkState: [] }, { unRegisterNetworkState: [] }),
    Screen: service(
        'Screen',
        { setBrightness: [N], getBrightness: [], setKeepOn: [B], registerCaptureScreen: [] },
        { unRegisterCaptureScreen: [] },
    ),
    Ad: service('Ad', { load: [S], show: [S], onClose: [S] }, { initAd: [ANY], destroy: [S], offClose: [S] }),
    Login: service('Login', { login: [S], logout: [S], registerLoginCb: [S], unRegisterLoginCb: [S] }, {}),
    Pay,
    Push: service('Push', { onPush: [S] }, {}),
    Share: service('Share', { shareText: [S, S], shareImage: [S, S] }, {}),
    SpecialCall: service('SpecialCall', { call: [S, S, S] }, {}),
    UpLoad: service('UpLoad', { upload: [S, S] }, {}),
    Dialog: service(
        'Dialog',
        { showModel: [S, S, B, S, S, S, S] },
        { showToast: [S, S, S, N, B], hideToast: [], showLoading: [S, B], hideLoading: [] },
    ),
    Image: service('Image', { choose: [N, B, B], preview: [N, S], saveToPhotosAlbum: [S] }, {}),
    AudioRecorder: service(
        'AudioRecorder',
        {
            initAudioRecorder: [N, N, N, N, S, S],
            registerStart: [],
            registerPause: [],
            registerResume: [],
            registerStop: [],
            registerError: [],
        },
        { start: [], pause: [], stop: [] },
    ),
    App: service(
        'App',
        {
            getDeviceID: [],
            getInfo: [],
            getPackageName: [],
            getFlavorName: [],
            getApiVersion: [],
            getVersionName: [],
            getVersionCode: [],
            getMethodSign: [],
            registerAppLifeListener: [],
        },
        { exitApp: [], unRegisterAppLifeListener: [] },
    ),
    Log: service(
        'Log',
        { notifySendLog: [N, S] },
        { setLocalLogLevel: [N], setConsoleLogLevel: [N], setLogLocal: [B] },
    ),
    AutoTest: service('AutoTest', { isEnable: [], getAttr: [S, S, N], registerRunScript: [S, S] }, {}),
    Asset: service('Asset', { getStringFromAsset: [S], getBase64FromAsset: [S] }, {}),
    File: service('File', { getBase64FromLocalFile: [S, N] }, { deleteMore: [S] }),
    ShareNative: service('ShareNative', { shareText: [S], shareImage: [S] }, {}),
    Audio,
    Camera: ownedService('Camera', { openPhoto: [B], openRecord: [B] }, {}),
    Accelerometer: service('Accelerometer', { register: [S] }, { unregister: [] }),
    Clipboard: service('Clipboard', { set: [S], get: [] }, {}),
    Compass: service('Compass', { register: [] }, { unregister: [] }),
    DeviceMotion: service('DeviceMotion', { register: [S] }, { unregister: [] }),
    DeviceOrientation: service('DeviceOrientation', { register: [] }, { unregister: [] }),
    Gyroscope: service('Gyroscope', { register: [S] }, { unregister: [] }),
    Location: service('Location', { get: [S, S, B, N], register: [B, N, N] }, { unregister: [] }),
    QRCode: service('QRCode', { scan: [] }, {}),
    MemoryWarning: service('MemoryWarning', { register: [] }, {}),
    VoIPChat: service(
        'VoIPChat',
        {
            login: [N, S, S],
            logout: [],
            joinVideoRoom: [N, S, S, B, B, N],
            join: [S, B, B],
            exit: [],
            updateMuteConfig: [B, B],
            registerMembersChanged: [],
            registerSpeakersChanged: [],
        },
        { unregisterMembersChanged: [], unregisterSpeakersChanged: [] },
    ),
};
