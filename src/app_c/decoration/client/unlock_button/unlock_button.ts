import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg, register } from 'app_a/util/notice';
import { popNew, popTip } from 'app_a/util/open';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { FacilitiesUnlockCmd } from 'app_b/ecs/component/school_cmd_c';
import { NoviceShowCmdC } from 'app_b/ecs/component/school_fun_c';
import { FacilitiesStateFlag, FacilitiesUnlockState } from 'app_b/ecs/component/school_show_c';
import { moveToSecondPre } from 'app_b/utils/school_scene_show_tool';
import { guide } from 'app_c/decoration/guides';
import { exts, nextNewbie, showStuMood, startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { type Facility, MOST_LEVELS, nextRowOf } from '../unlock/facility_items';
import { areaFacilities, closeUnlock } from '../unlock/unlock';

const NAME = 'app_c-decoration-client-unlock_button-unlock_button';
const TAP_PAUSE = 200;

const WATER = 10;
const TO_CANTEEN = 16;
/** The guide's steps for the desks of a whole class. */
const DESKS = { first: 22, last: 27 };
const LOOK = 1000;

interface Props {
    areaPrefix: string;
    facility: Facility;
    taskTips: boolean;
}

export const unlockButtonForelet = new Forelet();

/** Builds a facility, or its next level. */
export class UnlockButton extends Widget<Props> {
    /** The first guide points at the button. */
    arrow = false;
    private isResting = false;

    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }

    get isMax() {
        const { lock, level } = this.props.facility;
        return !lock && level >= MOST_LEVELS;
    }

    get face() {
        const { lock, isUnlock } = this.props.facility;
        const canBuy = isUnlock && !this.isMax;
        return {
            btnname: canBuy ? 'zybth_upgrade' : 'office_upgrade_grey',
            txt: this.isMax ? 'Max' : lock ? '解锁' : '升级',
            needMoney: this.isMax ? 0 : (nextRowOf(areaFacilities, this.props.facility)?.condition.at(-1)?.v ?? 0),
            readonly: !canBuy,
            showTips: this.arrow || this.props.taskTips,
        };
    }

    unlock() {
        const record = guide();
        if (this.isResting) return;
        this.isResting = true;
        setTimeout(() => {
            this.isResting = false;
        }, TAP_PAUSE);
        if (record.isNewbie && record.cannotClickUpFlica) return;
        if (this.isMax) {
            popTip('app_a-widget-tips-tips', { text: '已经达到最大等级' });
            return;
        }
        const isAsked = record.isNewbie && (this.arrow || this.props.taskTips || record.step === WATER);
        if (this.buy() && isAsked) this.goOn();
    }

    point(on: boolean) {
        this.arrow = on;
        this.paint();
    }

    private buy() {
        const { areaPrefix, facility } = this.props;
        const { world } = save_con;
        const pid = nextRowOf(areaFacilities, facility)?.pidShow ?? '';
        const answer = world.fetchData(FacilitiesUnlockState).data;
        const before = answer.info;
        world.fetchData(FacilitiesUnlockCmd).data.info = { areaPrefix, uname: facility.uname, pid };
        return answer.info !== before && answer.info?.state === FacilitiesStateFlag.success;
    }

    /** The first guide has got what it asked for. */
    private goOn() {
        const record = guide();
        const { step } = record;
        this.point(false);
        record.cannotClickAreaRoom = true;
        record.cannotClickUpFlica = true;
        if (step < DESKS.first) {
            showStuMood(step < WATER ? 'school01$p_mod_student011' : 'school01$p_mod_student022', 'happy');
            notify(this.parentNode, 'ev-closeArea');
            if (step >= TO_CANTEEN) moveToSecondPre();
        }
        if (step === WATER) {
            record.step++;
            exts.goGetReward2();
        } else if (step < DESKS.first) {
            nextNewbie();
        } else if (step < DESKS.last) {
            notifyMsg('secShowTips', step - 18);
            notifyMsg('buildStep', step - 21);
            record.step++;
        } else if (step === DESKS.last) {
            notifyMsg('buildStep', 6);
            setTimeout(thank, LOOK);
        }
    }
}

function thank() {
    closeUnlock();
    popNew('app_c-stage_reward-client-conversation-conversation', { desc: '谢谢您, [校长同志]！！！' }, () => {
        const record = guide();
        startDialog(TidGroup.GoSecDay);
        record.isNewbie = false;
        save_con.world.fetchData(NoviceShowCmdC).data.showUnlock = true;
        record.step++;
    });
}

register('showTips', (what) => {
    if (what !== 'installWater') return;
    (unlockButtonForelet.getWidget(NAME) as UnlockButton | undefined)?.point(true);
});
