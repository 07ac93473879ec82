import { never, nothing } from '../silent';

export { CameraOrientation, Flash, Size } from '../util/enum';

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
