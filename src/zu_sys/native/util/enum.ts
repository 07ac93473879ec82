/** Rate at which a sensor reports. */
export enum Interval {
    Game = 'game',
    UI = 'ui',
    Normal = 'normal',
}

export enum AudioSource {
    Auto = 'auto',
    /**
     * Name and value differ in capitals, so one can't be derived from the other.
     */
    Buildinmic = 'buildInMic',
    Headsetmic = 'headsetMic',
    Mic = 'mic',
    Camcorder = 'camcorder',
    VoiceCommunication = 'voice_communication',
    VoiceRecognition = 'voice_recognition',
}

export enum Icon {
    Success = 'success',
    Loading = 'loading',
    None = 'none',
}

export enum SizeType {
    Original = 'original',
    Compressed = 'compressed',
}

export enum SourceType {
    Album = 'album',
    Camera = 'camera',
}

export enum CameraOrientation {
    Front = 'front',
    Back = 'back',
}

export enum Flash {
    Auto = 'auto',
    On = 'on',
    Off = 'off',
}

export enum Size {
    Small = 'small',
    Medium = 'medium',
    Large = 'large',
}

/**
 * An enum member can't have a number as its name, hence the N. Numeric enums also map back:
 * `SampleRate[8000]` is 'N8000', so listing the object's values yields names too.
 */
export enum SampleRate {
    N8000 = 8000,
    N11025 = 11025,
    N12000 = 12000,
    N16000 = 16000,
    N22050 = 22050,
    N24000 = 24000,
    N32000 = 32000,
    N44100 = 44100,
    N48000 = 48000,
}

export enum Format {
    Mp3 = 'mp3',
    Aac = 'aac',
    Wav = 'wav',
    /**
     * The only value here in capitals, so comparisons must keep the case.
     */
    Pcm = 'PCM',
}

export enum ConfirmType {
    GO = 'go',
    DONE = 'done',
    NEXT = 'next',
    SEND = 'send',
    SEARCH = 'search',
}

/** Error codes of sounds. */
export enum ErrCode {
    N10001 = 10001,
    N10002 = 10002,
    N10003 = 10003,
    N10004 = 10004,
    /**
     * Negative, although the name can't show the sign.
     */
    N1 = -1,
}

/** Levels of the app's own log. */
export enum LogLevel {
    /**
     * Values follow the order, from 0 for Verbose to 4 for Error. Inserting a level shifts all
     * later ones.
     */
    Verbose,
    Debug,
    Info,
    Warn,
    Error,
}

/**
 * `as const` keeps each code as a literal type.
 */
export const NetWrokType = { wifi: 0, '2g': 1, '3g': 2, '4g': 3, '5g': 4, unknown: 5, none: 6 } as const;
