import { Btnbg } from 'app_c/btn/btnbg';

/** A toy block of the bottom bar, with its picture standing on it. */
export class Place extends Btnbg {
    /** There is a grey block to fade from or to. */
    wasLocked = false;

    get layer() {
        if (!this.wasLocked) return 'layer';
        return (this.props as { locked?: boolean }).locked ? 'layer leaving' : 'layer coming';
    }

    override setProps(props: Btnbg['props'] & { locked?: boolean }) {
        super.setProps(props);
        this.wasLocked ||= Boolean(props.locked);
    }
}
