import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { setClick } from 'zu_common/ui/press';
import { downAnim, upAnim } from 'zu_common/ui/utils';
import { notify } from 'zu_gui/widget/event';

interface Props {
    /** Name of the button's face, which is an image or drawn by a style. */
    btnname?: string;
    txt?: string;
    iconname?: string;
    /** Whether the icon keeps its own size. */
    iconSize?: boolean;
    right?: number;
    strokeSize?: number;
    strokeColor?: string;
    fontSize?: number;
    fontColor?: string;
    spacing?: number;
    wid?: string;
    needMoney?: number;
    /** Whether the price stands beside the label instead of below it. */
    row?: boolean;
    annotation?: boolean;
    des?: string;
    /** Whether a finger points at the button. */
    showTips?: boolean;
    /** Angle of the finger in degrees. */
    rotate?: number;
    /** Position of the finger in percent of the button's width. */
    leftTips?: number;
    /** Position of the finger in percent of the button's height. */
    topTips?: number;
    isdelayPointer?: boolean;
    npcRedPoint?: boolean;
    readonly?: boolean;
}

/** Colours of faces that a style draws instead of an image, by `btnname`. The label's style depends on the colour. */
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

/** The game's button: plays a sound, shrinks while it is pressed, and sends "ev-click" when it is tapped. */
export class Btnbg extends WidgetWithDefaults<Props> {
    private isDown = false;

    /** Colour of the face if a style draws it; undefined for an image. */
    get block() {
        const { btnname = '' } = this.props;
        return BLOCKS[btnname] ?? FACE.exec(btnname)?.[1];
    }

    down(isReadonly?: boolean) {
        if (isReadonly) return;
        this.isDown = true;
        click();
        downAnim(this);
    }

    /** Also called if the press began on another element. */
    up() {
        if (!this.isDown) return;
        this.isDown = false;
        upAnim(this);
    }

    click() {
        notify(this.parentNode, 'ev-click');
    }
}
