import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { textPopAnim } from 'app_c/widget/tool/anim';
import { Widget } from 'zu_gui/widget/widget';

/** Text that rises in the scene and disappears. */
export class dynamicTextMixGui extends Widget<{ idx: number }> {
    override firstPaint() {
        super.firstPaint();
        textPopAnim(this, 'text', () => MixGuiManage.recycleMixGui(this.props.idx, 'dynamicText'));
    }
}
