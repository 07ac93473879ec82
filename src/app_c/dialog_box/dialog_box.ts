import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { AdType } from 'app_a/util/constant';
import { notifyMsg, register } from 'app_a/util/notice';
import { formatTime } from 'app_a/util/tool';
import { DestroyAdNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { AdvertCmdC, DoubleProfitCmdC, FlyersGiftCmdC } from 'app_b/ecs/component/school_cmd_c';
import { DoubleProfitBuffC, FlyersC } from 'app_b/ecs/component/school_store_c';
import { CountDownManage } from 'app_b/scene/manage/countdown_manage';
import { DialogBoxManage } from 'app_b/scene/manage/dialog_box_manage';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { guide } from 'app_c/decoration/guides';
import { addStep, exts, startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { Forelet } from 'zu_gui/widget/forelet';

const NAME = 'app_c-dialog_box-dialog_box';
const KIND = 'reward';
const FLYERS = 16;
const SPONSOR_BUFF = 6;
const SPONSORED = 120000;

type Kind = 'doub' | 'npc' | 'flyers';

interface Props {
    type: Kind;
    /** Coins that the sponsor offers. */
    reward: number;
    /** Remaining cooldown of the double income as text; empty if there is none. */
    timer: string;
}

interface Look {
    icon: string;
    /** Label of the reward. By default, its amount is shown. */
    label?: string;
    hasTitle: boolean;
    isIncome: boolean;
    button: string;
    buttonIcon: string;
    note: string;
    adType: string;
}

const LOOKS: Record<Kind, Look> = {
    doub: {
        icon: 'tb_money',
        label: 'X2',
        hasTitle: true,
        isIncome: true,
        button: '获取',
        buttonIcon: 'ad_icon_video',
        note: '观看一小段视频，让你的收入在特定的时间段内翻倍',
        adType: AdType.DOUBLE_INCOME,
    },
    npc: {
        icon: 'tb_money',
        hasTitle: true,
        isIncome: false,
        button: '收下赞助',
        buttonIcon: 'ad_icon_video',
        note: '这是周边商家捐赠给学校的一点心意！孩子是祖国的花朵',
        adType: AdType.SEND_MONEY,
    },
    flyers: {
        icon: 'tb_chuandan',
        label: 'X16',
        hasTitle: false,
        isIncome: true,
        button: '传单+16',
        buttonIcon: 'tb_chuandan_2',
        note: '观看一小段视频，我们加紧赶制一组传单',
        adType: AdType.ADD_FLEYS,
    },
};

const ENOUGH_FLYERS = '传单已经堆满了，先发一些给家长吧';
const FIRST_FLYERS = '我们加紧赶制一组传单,招募学生';

const grants: Record<Kind, (reward: number) => void> = {
    npc(money) {
        save_con.world.single(AdvertCmdC).info = { money, buff: SPONSOR_BUFF };
        EffectSceneModelManage.goldBlast();
    },
    doub() {
        save_con.world.single(DoubleProfitCmdC).trigger();
        CountDownManage.adBuff = true;
    },
    flyers() {
        save_con.world.single(FlyersGiftCmdC).count = FLYERS;
    },
};

function endVisit() {
    DialogBoxManage.updateNextAdNpcTime();
    save_con.world.single(DestroyAdNpcCmdC).destroyAd();
    RightBtnManage.closeBtn('sendMoney');
}

export const dialogBoxForelet = new Forelet();

/** Offers something for watching a video: more income, the sponsor's money, or flyers. */
export class DialogBox extends PopUp<Props> {
    adLoadOK = false;
    /** Whether the first guide is running, in which the reward is free. */
    showTips = false;
    /** Whether the guide about flyers points at the button. */
    clickBubble = false;
    private isAnswered = false;

    override setProps({ type, reward }: Partial<Props>) {
        const { timer = '' } = this.props;
        this.props = { type: type ?? this.props.type, reward: reward ?? this.props.reward ?? 0, timer };
    }

    override create() {
        super.create();
        PageManage.addPage(NAME, dialogBoxForelet, this);
        PageManage.setBlockPage(NAME);
        this.showTips = guide().isNewbie;
        const { coolingTime } = save_con.world.single(DoubleProfitBuffC);
        if (this.props.type === 'doub' && coolingTime > 0) {
            CountDownManage.onCooling = true;
            this.props.timer = formatTime(coolingTime);
        }
        register('clickPointer', (what) => this.point(what), this);
    }

    override firstPaint() {
        super.firstPaint();
        if (this.isLocked) this.changeBtn(true);
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.closeThis(isWatched, toast),
        );
    }

    get look(): Look {
        const look = LOOKS[this.props.type];
        if (this.isFirstFlyers) return { ...look, note: FIRST_FLYERS };
        return this.isFull ? { ...look, note: ENOUGH_FLYERS } : look;
    }

    get isActive() {
        return (this.adLoadOK || this.showTips) && !this.isFull;
    }

    /** Whether flyers are offered, but the school can't keep more. The first flyers are always available. */
    private get isFull() {
        const { totalNum, maxNum } = save_con.world.single(FlyersC);
        return this.props.type === 'flyers' && !this.isFirstFlyers && totalNum >= maxNum;
    }

    /** Whether a guide waits for a tap on the button, so that the player can't close the page. */
    get isLocked() {
        return this.showTips || this.isFirstFlyers;
    }

    setTime(timer: string) {
        if (this.props.timer === timer) return;
        this.props.timer = timer;
        this.paint();
    }

    /** Activates the button if a video has loaded. The first flyers need no video. */
    changeBtn(isLoaded: boolean) {
        this.adLoadOK = isLoaded || this.isFirstFlyers;
        if (!this.isClosing) this.paint();
    }

    receive() {
        if (this.isClosing || !this.isActive) return;
        if (this.showTips) return this.closeThis(true);
        if (!this.isFirstFlyers) {
            void AdManage.showAd(KIND);
            return;
        }
        notifyMsg('flyAdNum');
        guide().clickFlyAd = false;
        addStep();
        this.closeNewbiePage();
    }

    /** Gives the reward if the video was watched, then closes the page. A guide's gift needs no video. */
    closeThis(isWatched = true, toast?: () => void) {
        if (this.isAnswered) return;
        this.isAnswered = true;
        toast?.();
        const { type, reward } = this.props;
        if (!this.showTips) reportAd(this.look.adType, isWatched);
        // Pays even if the page was closed during the video. Must run before `endVisit`, which resets the amount that
        // the card effect `doubleMoney` pays again.
        if (isWatched) grants[type](reward);
        // The guide's step is saved together with the coins, so that a reload can't pay twice.
        if (this.showTips) addStep();
        this.leave(() => {
            if (type === 'npc') endVisit();
            if (this.showTips) startDialog(SPONSORED);
        });
    }

    closePage() {
        if (this.isLocked) return;
        this.leave(() => {
            if (this.props.type === 'npc') endVisit();
        });
    }

    closeNewbiePage() {
        this.clickBubble = false;
        this.paint();
        this.leave();
        exts.goStartDialog();
    }

    /** Whether a guide hands out the first flyers. */
    private get isFirstFlyers() {
        return this.props.type === 'flyers' && guide().clickFlyAd;
    }

    private point(what: unknown) {
        if (what !== 'flyAd' && what !== 'clear') return;
        this.clickBubble = what === 'flyAd';
        this.paint();
    }

    private leave(after?: () => void) {
        this.shrinkAway(() => {
            after?.();
            this.ok?.();
        });
    }
}
