import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { AdType } from 'app_a/util/constant';
import { popTip } from 'app_a/util/open';
import { DIRECTION, openWidgetAnimOff } from 'app_a/util/public.wcss';
import { LuckDrawCmdSingle } from 'app_b/ecs/component/school_cmd_c';
import { LuckDrawInfoSingle } from 'app_b/ecs/component/school_store_c';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { fountainFree, fountainMax } from 'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.struct';
import { renewDraws } from 'app_c/ecs/system/school_opening';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { FrameTime } from 'zu_common/scene/single/global';
import { Forelet } from 'zu_gui/widget/forelet';

const NAME = 'app_c-luck_draw-client-luck_draw';
const SLIDE_MS = 250;
const SLIDE_DISTANCE = 980;
const KIND = 'reward';
const FRAMES_PER_SECOND = 62.5;

interface Props {
    /** First line of the button. */
    txt: string;
    /** Second line of the button. */
    des: string;
    /** Text with the time until the next wish; empty if there is no need to wait. */
    timer: string;
    adLoadOK: boolean;
}

const showTip = (text: string) => popTip('app_a-widget-tips-tips', { text });
const today = () => save_con.world.single(LuckDrawInfoSingle).info;

export function restText(seconds: number): string {
    if (seconds <= 0) return '';
    const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60)];
    return `下次抽取：${hours}小时${minutes}分${Math.floor(seconds % 60)}秒`;
}

export const LuckDrawForelet = new Forelet();

/** The wishing pool: a few wishes a day are free, the others cost a video. */
export class LuckDraw extends PopUp<Props> {
    override create() {
        super.create();
        this.props = { txt: '', des: '', timer: '', adLoadOK: false };
        followSchool(this, waitWidgetName.luckdraw, LuckDrawForelet);
        PageManage.addPage(NAME, LuckDrawForelet, this);
        PageManage.setBlockPage(NAME);
    }

    override firstPaint() {
        super.firstPaint();
        renewDraws(save_con.world);
        this.calcTime();
        openWidgetAnimOff(this.panel, SLIDE_MS, () => this.loadVideo(), DIRECTION.negativeY, SLIDE_DISTANCE);
    }

    get needsVideo() {
        return today().num >= fountainFree;
    }

    /** Called each game second. */
    calcTime() {
        const { timer, num } = today();
        const timerText = restText((timer - save_con.world.single(FrameTime).count) / FRAMES_PER_SECOND);
        const label = this.needsVideo
            ? { txt: '抽奖', des: '看广告' }
            : { txt: '免费', des: `(${fountainFree - num}/${fountainFree})` };
        Object.assign(this.props, { timer: timerText, ...label });
        this.paint();
    }

    click() {
        // Called here instead of in `calcTime`, because commands during a frame aren't saved.
        renewDraws(save_con.world);
        const { free, num } = today();
        if (this.props.timer) return showTip('冷却中');
        if (num >= fountainMax) return showTip('今日抽卡已达上限');
        if (free < fountainFree) return this.wish();
        if (!this.props.adLoadOK) return;
        this.changeBtn(false);
        void AdManage.showAd(KIND);
    }

    changeBtn(isLoaded: boolean) {
        this.props.adLoadOK = isLoaded;
        this.paint();
    }

    adShowEnd(isWatched: boolean, toast?: () => void) {
        toast?.();
        reportAd(AdType.LUCK_DRAW, isWatched);
        if (isWatched) this.wish();
        else if (!this.isClosing) this.loadVideo();
    }

    closePage() {
        this.slideAway(SLIDE_DISTANCE);
        return true;
    }

    private wish() {
        save_con.world.single(LuckDrawCmdSingle).info++;
    }

    private loadVideo() {
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.adShowEnd(isWatched, toast),
        );
    }
}
