import { popNew } from 'app_a/util/open';
import { closeWidgetAnim, openWidgetAnim } from 'app_a/util/public.wcss';
import { NpcType } from 'app_b/constant/npc_con';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { Forelet } from 'zu_gui/widget/forelet';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';

const NAME = 'app_c-stop_class-stop_class';

interface Props {
    /** Which pupil speaks, in two digits. */
    iconIdx: string;
}

export const stopClassForelet = new Forelet();

/** A class strikes until somebody teaches it. */
export class StopClassPage extends Widget<Props> {
    private isLeaving = false;

    override setProps(props: Partial<Props>) {
        this.props = { ...this.props, ...props };
    }

    override create() {
        super.create();
        PageManage.addPage(NAME, stopClassForelet, this);
        PageManage.setBlockPage(NAME);
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(this.content);
    }

    close() {
        if (this.isLeaving) return;
        this.isLeaving = true;
        closeWidgetAnim(this.content, () => this.ok?.());
    }

    closePage() {
        this.close();
    }

    recruit() {
        this.close();
        popNew('app_c-recruit-client-recruit_details-recruit_details', { npcType: NpcType.tea });
    }

    private get content() {
        return findNodeByAttr(this.tree!, 'id', 'content');
    }
}
