import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { table } from 'app_b/ecs/utils/cfg_tool';
import { guide, isGuided } from 'app_c/decoration/guides';
import { Forelet } from 'zu_gui/widget/forelet';
import type { Job } from '../recruit_details/recruit_details';

interface Props {
    info: Job[];
    /** The post to point at. */
    npcType: number;
    dirty: boolean;
    /** The duties of each post. */
    des: Map<number, string[]>;
}

/** Look of each post: image of the badge, style of the text on the badge, and portrait of an employee. */
const LOOKS: Record<number, { badge: string; label: string; image: string }> = {
    [NpcType.tea]: { badge: 'chubei_zhaopin_blue', label: 'on_blue', image: 'staff_93012' },
    [NpcType.fin]: { badge: 'chubei_zhaopin_orange', label: 'on_yellow', image: 'staff_83001' },
    [NpcType.che]: { badge: 'chubei_zhaopin_green', label: 'on_green', image: 'staff_72001' },
};

const EXAM_HIRE = 6;

export const recruitItemForelet = new Forelet();

/** Lists the posts for which the school recruits. */
export class RecruitItem extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        this.props.des = new Map([...table(RecruitCfg).values()].map(({ npcType, duty }) => [npcType, duty]));
    }

    get posts() {
        const { info, des, npcType } = this.props;
        return info.map((job) => {
            const [first = '', second = ''] = des.get(job.type) ?? [];
            return { ...job, duties: [first, second], look: LOOKS[job.type], isPointed: job.type === npcType };
        });
    }

    toMarket(npcType: number) {
        if (isGuided() && npcType !== this.props.npcType && !this.isAwaited(npcType)) return;
        popNew('app_c-talent_market-client-market_list-market_list', { npcType });
        notifyMsg('ev-closeReDe');
    }

    /** Whether the exam guide waits for a hire of this type. The hire counts even if no arrow points at the post. */
    private isAwaited(npcType: number) {
        return guide().middleEaxmStep === EXAM_HIRE && npcType === NpcType.tea;
    }
}
