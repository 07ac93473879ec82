export interface HostError {
    errMsg: string;
}

export interface Answer<T = unknown> {
    success?(result: T): void;
    fail?(error: HostError): void;
    complete?(): void;
}

type Call<Options = object, T = unknown> = (options?: Options & Answer<T>) => void;
type Listen<T extends unknown[] = []> = (listener: (...values: T) => void) => void;

export interface HostArea {
    left?: number;
    right?: number;
    top?: number;
    bottom?: number;
    width?: number;
    height?: number;
}

export interface HostSystemInfo {
    brand: string;
    model: string;
    pixelRatio: number;
    screenWidth: number;
    screenHeight: number;
    windowWidth?: number;
    windowHeight?: number;
    statusBarHeight: number;
    language: string;
    system: string;
    /** "ios", "android", "devtools" … */
    platform: string;
    safeArea?: HostArea;
    benchmarkLevel?: number;
    cameraAuthorized?: boolean;
    locationAuthorized?: boolean;
    microphoneAuthorized?: boolean;
    notificationAuthorized?: boolean;
    bluetoothEnabled?: boolean;
    locationEnabled?: boolean;
    wifiEnabled?: boolean;
}

export interface HostTouch {
    identifier?: number;
    clientX?: number;
    clientY?: number;
    pageX?: number;
    pageY?: number;
    radiusX?: number;
    radiusY?: number;
    force?: number;
}

export interface HostTouchEvent {
    changedTouches: ArrayLike<HostTouch>;
    touches?: ArrayLike<HostTouch>;
    timeStamp?: number;
}

export interface HostStats {
    size: number;
    isFile(): boolean;
    isDirectory(): boolean;
}

type FileData = ArrayBuffer | string;

/** Paths are below the user-data path, in the game's package, or returned by the host. */
export interface HostFiles {
    accessSync(path: string): void;
    mkdirSync(path: string, recursive?: boolean): void;
    readdir: Call<{ dirPath: string }, { files: string[] }>;
    readdirSync(path: string): string[];
    readFile: Call<{ filePath: string; encoding?: string }, { data: FileData }>;
    readFileSync(path: string, encoding?: string): FileData;
    rmdir: Call<{ dirPath: string; recursive?: boolean }>;
    rmdirSync(path: string, recursive?: boolean): void;
    stat: Call<{ path: string }, { stats: HostStats }>;
    statSync(path: string): HostStats;
    unlink: Call<{ filePath: string }>;
    unlinkSync(path: string): void;
    writeFile: Call<{ filePath: string; data: FileData; encoding?: string }>;
    writeFileSync(path: string, data: FileData, encoding?: string): void;
}

export interface HostResponse {
    data: ArrayBuffer | string;
    statusCode: number;
    header?: Record<string, string>;
}

export interface HostTask {
    abort(): void;
    onProgressUpdate?: Listen<[HostProgress]>;
}

export interface HostProgress {
    progress: number;
    totalBytesWritten: number;
    totalBytesExpectedToWrite: number;
}

export interface HostSocket {
    send(options: { data: ArrayBuffer | string } & Answer): void;
    close(options?: { code?: number; reason?: string } & Answer): void;
    onOpen: Listen<[unknown]>;
    onClose: Listen<[{ code?: number; reason?: string } | undefined]>;
    onError: Listen<[HostError]>;
    onMessage: Listen<[{ data: ArrayBuffer | string }]>;
}

export interface HostAudio {
    src: string;
    loop: boolean;
    volume: number;
    startTime: number;
    readonly currentTime: number;
    readonly duration: number;
    play(): void;
    pause(): void;
    stop(): void;
    destroy(): void;
    onEnded: Listen<[unknown]>;
    onError: Listen<[unknown]>;
}

export interface HostVideoAd {
    load(): Promise<unknown>;
    show(): Promise<unknown>;
    onLoad: Listen<[]>;
    onError: Listen<[HostError]>;
    onClose: Listen<[{ isEnded?: boolean } | undefined]>;
}

/** Downloads a newer package of the game, if there is one. */
export interface HostUpdates {
    onCheckForUpdate: Listen<[{ hasUpdate: boolean }]>;
    onUpdateReady: Listen<[]>;
    onUpdateFailed: Listen<[]>;
    /** Restarts the game with the new package. */
    applyUpdate(): void;
}

export interface HostButton {
    show(): void;
    hide(): void;
    destroy(): void;
}

interface ButtonOptions {
    type: string;
    text?: string;
    image?: string;
    style: object;
}

interface KeyboardEvent {
    value: string;
}

/** API of a mini-game host, as far as the game uses it. Most calls take one object with options and callbacks. */
export interface MiniGameHost {
    env: { USER_DATA_PATH: string };

    getSystemInfoSync(): HostSystemInfo;
    getSystemInfo: Call<object, HostSystemInfo>;
    getLaunchOptionsSync(): { query?: Record<string, string>; scene?: number };
    setEnableDebug?: Call<{ enableDebug?: boolean }>;
    triggerGC(): void;
    /** Returns secure random bytes. Older hosts lack this function. */
    getRandomValues?: Call<{ length: number }, { randomValues: ArrayBuffer }>;
    exitMiniProgram: Call;
    getUpdateManager?(): HostUpdates;
    onError?: Listen<[{ message: string; stack?: string }]>;
    onUnhandledRejection?: Listen<[{ reason: unknown }]>;
    onShow: Listen<[unknown]>;
    offShow: Listen<[unknown]>;
    onHide: Listen<[unknown]>;
    offHide: Listen<[unknown]>;
    onAudioInterruptionEnd?: Listen<[]>;

    getFileSystemManager(): HostFiles;
    downloadFile(
        options: { url: string; filePath?: string } & Answer<{
            statusCode: number;
            filePath?: string;
            tempFilePath?: string;
        }>,
    ): HostTask;
    request(
        options: {
            url: string;
            method?: string;
            header?: Record<string, string>;
            data?: unknown;
            dataType?: string;
            responseType?: 'text' | 'arraybuffer';
            timeout?: number;
        } & Answer<HostResponse>,
    ): HostTask;
    connectSocket(options: { url: string; protocols?: string[] } & Answer): HostSocket;
    loadSubpackage(options: { name: string } & Answer): HostTask;

    /** Needs `encrypt` for values that were written with it. */
    getStorage: Call<{ key: string; encrypt?: boolean }, { data: unknown }>;
    getStorageSync(key: string): unknown;
    setStorage: Call<{ key: string; data: unknown; encrypt?: boolean }>;
    setStorageSync(key: string, data: unknown): void;
    removeStorage: Call<{ key: string }>;
    removeStorageSync(key: string): void;
    getStorageInfo: Call<object, { keys: string[] }>;
    getStorageInfoSync(): { keys: string[] };

    createCanvas(): HTMLCanvasElement;
    createImage(): HTMLImageElement;
    createInnerAudioContext(): HostAudio;
    /** Returns the family under which the font can be used, or null if it can't be read. */
    loadFont(path: string): string | null;

    onTouchStart: Listen<[HostTouchEvent]>;
    onTouchMove: Listen<[HostTouchEvent]>;
    onTouchEnd: Listen<[HostTouchEvent]>;
    onTouchCancel: Listen<[HostTouchEvent]>;

    showKeyboard: Call<{ defaultValue?: string; maxLength?: number; multiple?: boolean; confirmHold?: boolean }>;
    hideKeyboard: Call;
    updateKeyboard: Call<{ value: string }>;
    onKeyboardInput: Listen<[KeyboardEvent]>;
    offKeyboardInput: Listen<[KeyboardEvent]>;
    onKeyboardConfirm: Listen<[KeyboardEvent]>;
    offKeyboardConfirm: Listen<[KeyboardEvent]>;
    onKeyboardComplete: Listen<[KeyboardEvent]>;
    offKeyboardComplete: Listen<[KeyboardEvent]>;

    showToast: Call<{ title: string; icon?: string; image?: string; duration?: number; mask?: boolean }>;
    hideToast: Call;
    showLoading: Call<{ title: string; mask?: boolean }>;
    hideLoading: Call;
    showModal: Call<
        { title: string; content: string; showCancel?: boolean; confirmText?: string; cancelText?: string },
        { confirm?: boolean; cancel?: boolean }
    >;

    vibrateShort: Call;
    vibrateLong: Call;
    setScreenBrightness: Call<{ value: number }>;
    getScreenBrightness: Call<object, { value: number }>;
    setKeepScreenOn: Call<{ keepScreenOn: boolean }>;
    getNetworkType: Call<object, { networkType: string }>;
    onNetworkStatusChange: Listen<[{ isConnected: boolean; networkType: string }]>;
    onDeviceOrientationChange: Listen<[{ value: string }]>;
    startDeviceMotionListening: Call<{ interval?: string }>;
    onDeviceMotionChange: Listen<[{ alpha: number; beta: number; gamma: number }]>;
    startAccelerometer: Call<{ interval?: string }>;
    stopAccelerometer: Call;
    onAccelerometerChange: Listen<[{ x: number; y: number; z: number }]>;
    onMemoryWarning: Listen<[{ level?: number } | undefined]>;
    getLocation: Call<{ type?: string; altitude?: unknown }>;
    getBatteryInfo: Call<object, { level: number; isCharging: boolean }>;

    login: Call<object, { code?: string }>;
    authorize: Call<{ scope: string }>;
    getUserInfo: Call<{ withCredentials?: boolean }>;
    createUserInfoButton(options: ButtonOptions): HostButton;
    createFeedbackButton(options: ButtonOptions): HostButton;
    createBannerAd(options: { adUnitId: string; style: object }): HostButton;
    createRewardedVideoAd(options: { adUnitId: string }): HostVideoAd;
    requestMidasPayment: Call<Record<string, unknown>>;
    shareAppMessage(options: { title?: string; imageUrl?: string; query?: string }): void;
}

declare global {
    /** The mini-game host. Hosts with another global name are available under this one too. */
    var wx: MiniGameHost;
    /** Set by the host adapter: which mini-game host this is, a value of `AppName`. */
    var _$platform_app_name: string;
}
