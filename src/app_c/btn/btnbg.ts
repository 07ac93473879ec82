import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { setClick } from 'zu_common/ui/press';
import { downAnim, upAnim } from 'zu_common/ui/utils';
import { notify } from 'zu_gui/widget/event';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    /** The picture of the face. */
    btnname?: string;
    txt?: string;
    iconname?: string;
    /** The icon keeps its own size. */
    iconSize?: boolean;
    right?: number;
    strokeSize?: number;
    strokeColor?: string;
    fontSize?: number;
    fontColor?: string;
    spacing?: number;
    wid?: string;
    needMoney?: number;
    /** The price stands beside the label, not below it. */
    row?: boolean;
    annotation?: boolean;
    des?: string;
    /** A finger points at the button, turned and placed like this. */
    showTips?: boolean;
    rotate?: number;
    leftTips?: number;
    topTips?: number;
    isdelayPointer?: boolean;
    npcRedPoint?: boolean;
    readonly?: boolean;
}

/** Faces that stretch, and the colour that their labels are rimmed with. */
const BLOCKS: Record<string, string> = {
    zybth_upgrade: 'green',
    zybth_dismissal_yellow: 'yellow',
    bg_tiaoguoyewan: 'yellow',
    zybth_dismissa_red: 'red',
    zybth_yichu: 'red',
    db_close_blue: 'blue',
    office_upgrade_grey: 'grey',
};
const FACE = /^button_(\w+)$/;

const click = () => MusicManage.playSound(MUSICPATH.BUTTON);
setClick(click);

/** The game's button. It sounds and gives way, and tells of a tap as "ev-click". */
export class Btnbg extends Widget<Props> {
    private isDown = false;

    /** The colour of a block, nothing for a picture of its own. */
    get block() {
        const { btnname = '' } = this.props;
        return BLOCKS[btnname] ?? FACE.exec(btnname)?.[1];
    }

    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }

    down(isReadonly?: boolean) {
        if (isReadonly) return;
        this.isDown = true;
        click();
        downAnim(this);
    }

    /** The release comes once more when the finger has left. */
    up() {
        if (!this.isDown) return;
        this.isDown = false;
        upAnim(this);
    }

    click() {
        notify(this.parentNode, 'ev-click');
    }
}
