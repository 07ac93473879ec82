import { Btnbg } from 'app_c/btn/btnbg';

/** Button of the bottom bar: a toy block with an icon on top. */
export class Place extends Btnbg {
    /** Whether the button has ever been locked. Only then does it need a grey block that fades in and out. */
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
