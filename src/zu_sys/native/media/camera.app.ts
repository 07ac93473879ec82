/*
 * Replaces the plain camera's photo, recording and destroy operations by calls to a native camera
 * that each instance owns.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';
import { Camera as PlainCamera } from '../../media/camera';

export { CameraOrientation, createCamera, Flash, Size } from '../../media/camera';

/** Takes photos and videos through the wrapper app. */
export class Camera extends PlainCamera {
    /**
     * Must stay above the two methods below, since fields are initialized in order and both are
     * bound to this object.
     */
    private readonly native = new Native.Camera();
    private readonly openPhoto = methodWithReply(this.native, 'openPhoto');
    private readonly openRecord = methodWithReply(this.native, 'openRecord');

    /**
     * The app takes a flag: 'low' sends true, any other quality false.
     */
    override readonly takePhoto = (quality = 'low') => this.openPhoto(quality === 'low');
    override readonly startRecord = (flag = false) => this.openRecord(flag);

    override readonly destroy = async () => {
        await this.native.init();
        this.native.dispose();
    };
}
