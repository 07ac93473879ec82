import { never, nothing } from '../silent';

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

export class Camera {
    static readonly createCamera = never;
    readonly takePhoto = never;
    readonly startRecord = never;
    readonly stopRecord = never;
    readonly listenFrameChange = never;
    readonly closeFrameChange = never;
    readonly destroy = nothing;
    readonly onAuthCancel = nothing;
    readonly onCameraFrame = nothing;
    readonly onStop = nothing;
}
