import { save_con } from 'app_a/cmd/data_con';
import { popTip } from 'app_a/util/open';
import { openWidgetAnim } from 'app_a/util/public.wcss';
import type { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { WaitStateFlag } from 'app_b/constant/school_con';
import { AreaRoomUnlockCmd } from 'app_b/ecs/component/school_cmd_c';
import { UnlockAreaRoomControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import { moveToSecondPre, removeRoomGuide } from 'app_b/utils/school_scene_show_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { addMissingMoney, guide, isLedToLibrary } from 'app_c/decoration/guides';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { Forelet } from 'zu_gui/widget/forelet';
import { ZUSYS } from 'zu_sys/index';
import { offerOf, type RoomOffer } from './room_offer';

const MODULE = 'app_c/decoration/client/unlock_areaRoom/unlock_areaRoom';
const NAME = 'app_c-decoration-client-unlock_areaRoom-unlock_areaRoom';

const LIBRARY = 'school01$lib01lock';
const LIBRARY_TALKS = 4;
/** Time from the purchase until the guide continues, in which the player watches the construction. */
const GUIDE_DELAY_MS = 5000;
const DIALOGUE_DELAY_MS = 200;

interface Props extends Partial<RoomOffer> {
    /** Name of the room's lock, with or without the name of the school. */
    areaPrefix: string;
    /** Position of the tapped sign; missing or empty if the offer wasn't opened by a tap on the sign. */
    pos?: number[];
    /** Id of the tapped sign, if any. */
    rayId?: number;
    /** Whether a guide asks for the room. A finger then points at the button. */
    newbieTip?: boolean;
    /** Whether the player was led to the offer, for example by a task. A finger then points at the button. */
    taskTips?: boolean;
    currentPlan?: RoomPlanCfg;
}

export const unlockAreaRoomForelet = new Forelet();

/** Offers to build a room. */
export class UnlockAreaRoom extends PopUp<Props> {
    override setProps(props: Props) {
        super.setProps(props);
        const plan = getRoomPlanCfg(this.props.areaPrefix);
        if (!plan) {
            if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('no room has this lock:', this.props.areaPrefix);
            return;
        }
        const { world } = save_con;
        const [decoration, currency] = [world.single(DecorationStoreC), world.single(CurrencyStoreC)];
        this.props.currentPlan = plan;
        Object.assign(this.props, offerOf(plan, decoration, currency, this.isBarred()));
    }

    override create() {
        super.create();
        if (this.props.newbieTip && addMissingMoney(this.props.needmoney ?? 0)) this.setProps(this.props);
        PageManage.addPage(NAME, unlockAreaRoomForelet, this);
        PageManage.setBlockPage(NAME);
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(this.panel);
    }

    closePage() {
        if (!guide().isNewbie && !isLedToLibrary()) this.leave();
    }

    click() {
        if (this.isBarred()) {
            popTip('app_a-widget-tips-tips', { text: '当前功能未开放！' });
            return;
        }
        if (guide().isNewbie || guide().libraryStep > 0) pauseFrameTime(false);
        this.leave(() => this.build());
    }

    /** Whether this is the library and its guide hasn't started yet. */
    private isBarred = () => this.props.currentPlan?.deleteUname === LIBRARY && guide().libraryStep === 0;

    private leave(done?: () => void) {
        this.shrinkAway(() => {
            removeRoomGuide();
            this.ok?.();
            done?.();
        });
    }

    private build() {
        const { areaPrefix, currentPlan, newbieTip } = this.props;
        const { world } = save_con;
        world.single(AreaRoomUnlockCmd).info = { areaPrefix, ...this.sign() };
        const isAccepted = world.single(UnlockAreaRoomControlCmdC).getInfo()?.state === WaitStateFlag.pending;
        if (newbieTip && isAccepted) setTimeout(() => continueGuide(currentPlan?.deleteUname), GUIDE_DELAY_MS);
    }

    /** Returns the sign over the room. Looks it up if the offer wasn't opened by a tap on the sign. */
    private sign() {
        const { rayId, pos, currentPlan } = this.props;
        if (rayId) return { rayId, pos: pos ?? [] };
        const sign = ParticleModelManage.recoveryPoolModelByParent(
            EFFECT_MODELNAME.eff_tips01,
            currentPlan?.deleteUname ?? '',
        );
        return { rayId: sign?.id ?? null, pos: sign?.pos ?? [] };
    }
}

/** Continues the guide that has asked for the room. */
function continueGuide(lock: string | undefined) {
    const record = guide();
    if (lock !== LIBRARY || record.libraryStep >= GUIDE_OVER) {
        startDialog(TidGroup.GetCooker);
        moveToSecondPre();
        return;
    }
    pauseFrameTime(false);
    record.libraryStep++;
    record.step++;
    setTimeout(() => startDialog(TidGroup.library2, LIBRARY_TALKS), DIALOGUE_DELAY_MS);
}
