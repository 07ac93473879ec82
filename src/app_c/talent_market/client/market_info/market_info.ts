import { save_con } from 'app_a/cmd/data_con';
import { NpcType } from 'app_b/constant/npc_con';
import { RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { RecruitNpcState, RecruitNpcStateFlag } from 'app_b/ecs/component/school_show_c';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { guide, isLedToExam } from 'app_c/decoration/guides';
import { addMidEaxmStep, addStep } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { type Candidate, guidedChoice } from 'app_c/talent_market/candidates';
import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { closeMarketPage } from '../market_list/market_list';

/** Time that the clock runs after a hire during a guide. */
const UNPAUSED_MS = 200;
const HIRE_FIRST = 1;

interface Props {
    info: Candidate;
    npcType: number;
    /** Index of the card. */
    newbieChoose: number;
    /** Number of cards. */
    count: number;
    isNewbie: boolean;
    isMidEaxmNewbie: boolean;
}

export const marketInfoForelet = new Forelet();

/** Card of a candidate. */
export class MarketInfo extends Widget<Props> {
    override setProps(props: Partial<Props>) {
        const led = { isNewbie: guide().isNewbie, isMidEaxmNewbie: isLedToExam() };
        this.props = { ...this.props, ...props, ...led };
    }

    get isTeacher() {
        return this.props.npcType === NpcType.tea;
    }

    get isLed() {
        return this.props.isNewbie || this.props.isMidEaxmNewbie;
    }

    /** Whether this is the only card that can hire during the first guide and the exam guide. */
    get isChoice() {
        const { newbieChoose, count, npcType } = this.props;
        return newbieChoose === guidedChoice(npcType, count);
    }

    recruit() {
        const { isLed } = this;
        if (isLed && !this.isChoice) return;
        if (isLed) pauseFrameTime(false);
        const isHired = this.hire();
        if (isLed && isHired) this.continueGuide();
        // The exam guide also closes the market after a refusal, since the player can come back later.
        if (isLed && (isHired || this.props.isMidEaxmNewbie)) setTimeout(closeMarketPage);
        notify(this.parentNode, 'ev-clickClose', {});
    }

    /** Orders the hire. Returns false if it is refused. */
    private hire(): boolean {
        const { npcType, info } = this.props;
        const answer = save_con.world.single(RecruitNpcState);
        const before = answer.info;
        save_con.world.single(RecruitNpcCmdC).setCmd(npcType, true, info.id);
        return answer.info !== before && answer.info?.state === RecruitNpcStateFlag.success;
    }

    private continueGuide() {
        if (guide().step === HIRE_FIRST) addStep();
        if (this.props.isMidEaxmNewbie) addMidEaxmStep();
        setTimeout(() => pauseFrameTime(true), UNPAUSED_MS);
    }
}
