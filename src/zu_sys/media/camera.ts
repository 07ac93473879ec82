import { never, nothing } from '../native/silent';
import { CameraOrientation, Flash, Size } from '../native/util/enum';

export { CameraOrientation, Flash, Size };

export const createCamera = (
    _x = 0,
    _y = 0,
    _width = 300,
    _height = 150,
    _orientation = CameraOrientation.Back,
    _flash = Flash.Auto,
    _size = Size.Small,
) => never();

export class Camera {
    readonly takePhoto: (quality?: string) => Promise<unknown> = never;
    readonly startRecord: (flag?: boolean) => Promise<unknown> = never;
    readonly stopRecord = never;
    readonly listenFrameChange = never;
    readonly closeFrameChange = never;
    readonly destroy: () => Promise<unknown> = never;
    readonly onAuthCancel = nothing;
    readonly onCameraFrame = nothing;
    readonly onStop = nothing;
}
