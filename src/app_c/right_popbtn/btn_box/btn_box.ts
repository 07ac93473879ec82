import { register } from 'app_a/util/notice';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';

interface Entry {
    name: string;
    img?: string;
    time?: string;
    /** Whether the button shows `img`. If not, it shows the principal. */
    mostof?: boolean;
}

const WIDGET_NAME = 'app_c-right_popbtn-btn_box-btn_box';

export const btnBoxForelet = new Forelet();

/** Column of buttons for temporary offers. */
export class BtnBox extends WidgetWithDefaults<{ info: Entry[]; tipIndex: number }> {
    override create() {
        super.create();
        this.setProps({ info: [], tipIndex: -1 });
        PageManage.addPage(WIDGET_NAME, btnBoxForelet, this);
        register('showTips', (what) => what === 'clickEaxmBtn' && this.point('MiddleEaxm'), this);
        register('closeMask', () => this.point(), this);
    }

    init(name: string, img?: string, time?: string, mostof?: boolean) {
        this.props.info.push({ name, img, time, mostof });
        this.paint();
    }

    closeBtn(name: string) {
        const at = this.props.info.map((entry) => entry.name).lastIndexOf(name);
        if (at < 0) return;
        this.props.info.splice(at, 1);
        this.paint();
    }

    sendMsg() {
        notify(this.parentNode, 'ev-quesClick');
    }

    /** Points a finger at a button and dims the others. Without a name, ends that. */
    private point(name?: string) {
        this.props.tipIndex = this.props.info.findIndex((entry) => entry.name === name);
        this.paint();
    }
}
