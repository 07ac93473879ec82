import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { AdType } from 'app_a/util/constant';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { RefreshRecruitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { CountDownManage } from 'app_b/scene/manage/countdown_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { addMissingMoney, guide, isGuided } from 'app_c/decoration/guides';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import {
    type Candidate,
    candidateIds,
    candidatesOf,
    guidedChoice,
    offerInitialCandidates,
    titleOf,
} from 'app_c/talent_market/candidates';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { keepInSafeArea } from 'app_c/widget/tool/safe_area';
import { Forelet } from 'zu_gui/widget/forelet';

const NAME = 'app_c-talent_market-client-market_list-market_list';
const KIND = 'reward';

interface Props {
    npcType: number;
    title: string;
    idList: number[];
    npcList: Candidate[];
    /** Text with the time until the list of candidates expires. */
    timer: string;
    adLockOK?: boolean;
    isNewbie: boolean;
}

export const marketListForelet = new Forelet();

/** The talent market: lists the candidates for one type of staff. */
export class MarketList extends WidgetWithDefaults<Props> {
    private isOpen = true;

    override create() {
        super.create();
        const { npcType } = this.props;
        const { isNewbie } = guide();
        Object.assign(this.props, { isNewbie, timer: '' });
        if (isGuided()) offerInitialCandidates(save_con.world, npcType);
        this.init();
        const { npcList } = this.props;
        if (isGuided()) addMissingMoney(npcList[guidedChoice(npcType, npcList.length)]?.needMoney ?? 0);
        keepInSafeArea(this);
        followSchool(this, waitWidgetName.recruit, marketListForelet);
        this.atEnd(() => {
            this.isOpen = false;
        });
        if (isNewbie) startDialog(1000 * (119 + npcType));
    }

    override firstPaint() {
        super.firstPaint();
        // While the clock is paused, nothing else updates the time.
        CountDownManage.refreshMarketTime();
        this.loadVideo();
    }

    /** Called when a candidate was hired, or when new ones have come. */
    refreshPage() {
        this.init();
        this.paint();
    }

    setTime(timer: string) {
        if (this.props.timer === timer) return;
        this.props.timer = timer;
        this.paint();
    }

    changeBtn(isLoaded: boolean) {
        this.props.adLockOK = isLoaded;
        if (this.isOpen) this.paint();
    }

    refreshTime() {
        if (isGuided() || !this.props.adLockOK) return;
        this.changeBtn(false);
        void AdManage.showAd(KIND);
    }

    adShowEnd(isWatched: boolean, toast?: () => void) {
        toast?.();
        reportAd(AdType.REVIVE_RECRUIT, isWatched);
        save_con.world.single(RefreshRecruitCmdC).info = { type: this.props.npcType, isAd: isWatched };
        if (!this.isOpen) return;
        this.changeBtn(false);
        this.loadVideo();
    }

    /** Closes the market. During the first guide and the exam guide, only if there are no candidates. */
    close() {
        if (!isGuided() || this.props.npcList.length === 0) this.closeNewbie();
    }

    closeNewbie() {
        this.ok?.();
    }

    private init() {
        const { npcType } = this.props;
        const { world } = save_con;
        const idList = candidateIds(world, npcType);
        const npcList = candidatesOf(world, npcType);
        Object.assign(this.props, { title: titleOf(npcType), idList, npcList });
    }

    private loadVideo() {
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.adShowEnd(isWatched, toast),
        );
    }
}

export function closeMarketPage() {
    (marketListForelet.getWidget(NAME) as MarketList | undefined)?.closeNewbie();
}
