import { save_con } from 'app_a/cmd/data_con';
import { AdaptationManage } from 'app_a/root/adaptation';
import { StarStoreC } from 'app_b/ecs/component/school_store_c';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { bookFlyAnim } from 'app_c/widget/tool/anim';
import { close, getRoot } from 'zu_gui/main';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    isRight: boolean;
    lightShow: boolean;
    smokeShow: boolean;
    x: number;
    y: number;
    smokeX: number;
    smokeY: number;
}

type Timer = ReturnType<typeof setTimeout>;

const BOX = 'app_c-right_popbtn-btn_box-btn_box';
const TASK = 'rewardTask';
/** Distance of the first offer's button from the top of the safe area, in layout units. */
const FIRST_TOP = 569;
/** Distance from the top of one button to the top of the next, in layout units. */
const SPACING = 183;

/** Shows whether the principal's task was solved. If so, a star flies into the task's button. */
export class SuccessAnim extends Widget<Props> {
    private timers = new Set<Timer>();

    override setProps({ result }: { result?: boolean } & Partial<Props>) {
        this.props = { ...this.props, isRight: Boolean(result) };
    }

    override create() {
        super.create();
        const { width, height } = getRoot().vdocument;
        const buttons = (PageManage.getPage(BOX)?.props.info ?? []) as { name: string }[];
        const place = Math.max(
            0,
            buttons.findIndex(({ name }) => name === TASK),
        );
        const top = AdaptationManage.screenInfo.top + FIRST_TOP + SPACING * place;
        Object.assign(this.props, {
            lightShow: true,
            smokeShow: false,
            x: width / 2 - 66.5,
            y: height / 2 - top,
            smokeX: 2.5,
            smokeY: top - 64,
        });
    }

    override firstPaint() {
        super.firstPaint();
        if (!this.props.isRight) {
            this.after(1700, () => this.closePage());
            return;
        }
        this.after(1000, () => {
            this.change({ lightShow: false });
            bookFlyAnim(this, 'icon', this.props.y, -this.props.x, () => this.land());
        });
    }

    closePage(timer?: Timer) {
        for (const one of timer ? [timer] : this.timers) clearTimeout(one);
        close(this);
    }

    override destroy() {
        for (const timer of this.timers) clearTimeout(timer);
        return super.destroy();
    }

    private land() {
        this.change({ smokeShow: true });
        this.after(800, () => {
            const { totalStars } = save_con.world.single(StarStoreC);
            RightBtnManage.getBtn(TASK)?.setProgress(totalStars);
            this.after(800, () => this.closePage());
        });
    }

    private after(time: number, action: () => void) {
        const timer = setTimeout(() => {
            this.timers.delete(timer);
            action();
        }, time);
        this.timers.add(timer);
    }

    private change(props: Partial<Props>) {
        Object.assign(this.props, props);
        this.paint();
    }
}
