import { AdaptationManage } from 'app_a/root/adaptation';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const timeTipsForelet = new Forelet();

/** Announces the schedule item that has just begun. */
export class TimeTips extends Widget<{ title: string; top: number }> {
    override create() {
        super.create();
        this.props = { ...this.props, top: (AdaptationManage.screenInfo.top ?? 0) + 160 };
    }

    animEnd() {
        this.ok?.();
    }
}
