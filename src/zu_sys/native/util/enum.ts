/** How often a sensor reports. */
export enum Interval {
    Game = 'game',
    UI = 'ui',
    Normal = 'normal',
}

export enum AudioSource {
    Auto = 'auto',
    Buildinmic = 'buildInMic',
    Headsetmic = 'headsetMic',
    Mic = 'mic',
    Camcorder = 'camcorder',
    VoiceCommunication = 'voice_communication',
    VoiceRecognition = 'voice_recognition',
}
