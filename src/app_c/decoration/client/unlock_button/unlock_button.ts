import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg, register } from 'app_a/util/notice';
import { popTip } from 'app_a/util/open';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { FacilitiesUnlockCmd } from 'app_b/ecs/component/school_cmd_c';
import { FacilitiesStateFlag, FacilitiesUnlockState } from 'app_b/ecs/component/school_show_c';
import { moveToSecondPre } from 'app_b/utils/school_scene_show_tool';
import { guide } from 'app_c/decoration/guides';
import { exts, showStuMood, thank } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { now } from 'zu_utils/lang/time';
import { type Facility, MAX_LEVEL, nextRowOf } from '../unlock/facility_items';
import { areaFacilities } from '../unlock/unlock';

const NAME = 'app_c-decoration-client-unlock_button-unlock_button';
/** Time after a tap during which further taps are ignored. */
const TAP_PAUSE_MS = 200;
/** Pause after an unlock: the second tap of a double tap must not buy the upgrade. */
const UNLOCK_PAUSE_MS = 500;

const SECOND_STUDENT = 10;
const TO_CANTEEN = 16;
/** What happens after a purchase, by the step of the first guide. */
const BOUGHT: Record<number, () => void> = {
    8: exts.goGetReward,
    9: exts.goGetReward1,
    10: exts.goGetReward2,
    18: exts.goShowEat,
};
/** Steps at which the first guide asks for the last six desks of the classroom. */
const DESKS = { first: 22, last: 27 };
const THANKS_DELAY_MS = 1000;

interface Props {
    areaPrefix: string;
    facility: Facility;
    taskTips: boolean;
}

export const unlockButtonForelet = new Forelet();

/** Button that builds a facility or its next level. */
export class UnlockButton extends WidgetWithDefaults<Props> {
    /** Whether the first guide points at the button. */
    arrow = false;
    /** Taps are ignored until this time. */
    private pauseEnd = 0;

    override setProps(props: Props) {
        // Selecting another facility ends the pause.
        if (this.props?.facility?.uname !== props.facility?.uname) this.pauseEnd = 0;
        super.setProps(props);
    }

    get isMax() {
        const { lock, level } = this.props.facility;
        return !lock && level >= MAX_LEVEL;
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
        if (now() < this.pauseEnd) return;
        this.pauseEnd = now() + TAP_PAUSE_MS;
        if (record.isNewbie && record.cannotClickUpFlica) return;
        if (this.isMax) {
            popTip('app_a-widget-tips-tips', { text: '已经达到最大等级' });
            return;
        }
        const isNew = this.props.facility.lock;
        if (!this.buy()) return;
        if (isNew) this.pauseEnd = now() + UNLOCK_PAUSE_MS;
        if (record.isNewbie) this.continueGuide();
    }

    point(on: boolean) {
        this.arrow = on;
        this.paint();
    }

    private buy() {
        const { areaPrefix, facility } = this.props;
        const { world } = save_con;
        const pid = nextRowOf(areaFacilities, facility)?.pidShow ?? '';
        const answer = world.single(FacilitiesUnlockState);
        const before = answer.info;
        world.single(FacilitiesUnlockCmd).info = { areaPrefix, uname: facility.uname, pid };
        return answer.info !== before && answer.info?.state === FacilitiesStateFlag.success;
    }

    /** Continues the first guide after the purchase that it has asked for. */
    private continueGuide() {
        const record = guide();
        const { step } = record;
        this.point(false);
        record.cannotClickAreaRoom = true;
        record.cannotClickUpFlica = true;
        if (step < DESKS.first) {
            showStuMood(step < SECOND_STUDENT ? 'school01$p_mod_student011' : 'school01$p_mod_student022', 'happy');
            notify(this.parentNode, 'ev-closeArea');
            if (step >= TO_CANTEEN) moveToSecondPre();
        }
        if (step === SECOND_STUDENT) record.step++;
        if (step < DESKS.first) {
            BOUGHT[step]?.();
        } else if (step < DESKS.last) {
            notifyMsg('secShowTips', step - 18);
            notifyMsg('buildStep', step - 21);
            record.step++;
        } else if (step === DESKS.last) {
            notifyMsg('buildStep', 6);
            setTimeout(thank, THANKS_DELAY_MS);
        }
    }
}

register('showTips', (what) => {
    if (what !== 'installWater') return;
    (unlockButtonForelet.getWidget(NAME) as UnlockButton | undefined)?.point(true);
});
