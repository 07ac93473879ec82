import { popNew } from 'app_a/util/open';
import { openWidgetAnim } from 'app_a/util/public.wcss';
import { NpcType } from 'app_b/constant/npc_con';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { Forelet } from 'zu_gui/widget/forelet';

const NAME = 'app_c-stop_class-stop_class';

interface Props {
    /** Number of the portrait of the student who speaks, in two digits. */
    iconIdx: string;
}

export const stopClassForelet = new Forelet();

/** Tells the player that a class is on strike, and leads to the staff screen. */
export class StopClassPage extends PopUp<Props> {
    protected override panelId = 'content';

    override create() {
        super.create();
        PageManage.addPage(NAME, stopClassForelet, this);
        PageManage.setBlockPage(NAME);
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(this.panel);
    }

    close() {
        this.shrinkAway();
    }

    closePage() {
        this.close();
    }

    recruit() {
        this.close();
        popNew('app_c-recruit-client-recruit_details-recruit_details', { npcType: NpcType.tea });
    }
}
