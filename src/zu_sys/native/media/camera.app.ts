import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask } from 'zu_sys/native_impl/util/facade.app';
import { never, nothing } from '../silent';

export { createCamera } from '../../media/camera';
export { CameraOrientation, Flash, Size } from '../util/enum';

/** Photos and films from the app's own camera page. */
export class Camera {
    private readonly native = new Native.Camera();
    private readonly openPhoto = ask(this.native, 'openPhoto');
    private readonly openRecord = ask(this.native, 'openRecord');
    readonly stopRecord = never;
    readonly listenFrameChange = never;
    readonly closeFrameChange = never;
    readonly onAuthCancel = nothing;
    readonly onCameraFrame = nothing;
    readonly onStop = nothing;

    takePhoto(quality = 'low') {
        return this.openPhoto(quality === 'low');
    }

    startRecord(flag = false) {
        return this.openRecord(flag);
    }

    async destroy() {
        await this.native.init();
        this.native.dispose();
    }
}
