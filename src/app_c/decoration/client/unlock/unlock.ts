import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg, register } from 'app_a/util/notice';
import { DIRECTION, openWidgetAnimOff } from 'app_a/util/public.wcss';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { TemporaryModelManage } from 'app_b/scene/manage/temporary_clone_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { pieceAt } from 'app_b/utils/guide_tool';
import { removeRoomGuide } from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealPre, getRealSecondPrePRS } from 'app_b/utils/school_scene_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import type { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { addMissingMoney, guide } from 'app_c/decoration/guides';
import { getAreaFacilitiesListCfg } from 'app_c/ecs/system/logic_util';
import { exts } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { PopUp } from 'app_c/widget/tool/pop_up';
import type { PNode } from 'zu_common/scene/component/scene_c';
import { Forelet } from 'zu_gui/widget/forelet';
import {
    type Addition,
    additionsOf,
    additionsOfRoom,
    completionOf,
    type Facility,
    facilitiesOf,
    nextRowOf,
} from './facility_items';

const NAME = 'app_c-decoration-client-unlock-unlock';
const SLIDE_MS = 250;
const SLIDE_DISTANCE = 570;
const SWITCH_PAUSE_MS = 300;

/** Step at which the first guide begins to ask for the last six desks of the classroom. */
const DESKS = 22;

/** Titles of rooms that the table of rooms doesn't list. */
const TITLES: Record<string, string> = { school01$fin01: '财务室', school01$was01: '卫生间' };

interface Props {
    /** Parts of the room that can be built, in the order in which they are shown. */
    list: PNode[];
    /** Full name of the room. */
    areaPrefix: string;
    currentIdx: number;
    /** Full name of the facility that the player was led to, for example by a task; empty if there is none. */
    nodeName: string;
    title: string;
    decoration: Facility[];
    totalAddition: Addition[];
    singleAddition: Addition[];
    lockProcess: number;
    taskTips: boolean;
    /** Number of desks built since step `DESKS` of the first guide; -1 before that step, and without the guide. */
    buildStep: number;
}

export const unlockForelet = new Forelet();

/** Rows of the facilities that can be built in the open room. */
export const areaFacilities: FacilitiesCfg[] = [];

let isSwitching = false;

/** Page of a room: its facilities, and what each of them gives. */
export class Unlock extends PopUp<Props> {
    private isReplaced = false;

    override create() {
        openPage()?.closeReplaced();
        super.create();
        this.atEnd(() => {
            if (!this.isReplaced) Interaction.leaveRoom();
        });
        followSchool(this, waitWidgetName.facilities, unlockForelet);
        PageManage.addPage(NAME, unlockForelet, this);
        PageManage.setBlockPage(NAME);
        const { list, areaPrefix } = this.props;
        areaFacilities.splice(0, areaFacilities.length, ...getAreaFacilitiesListCfg(areaPrefix));
        this.props.title = getRoomPlanCfg(areaPrefix, true)?.title ?? TITLES[areaPrefix] ?? '';
        this.props.buildStep = -1;
        this.props.currentIdx ||= Math.max(
            0,
            list.findIndex(({ attrs }) => attrs.has('default')),
        );
        if (guide().isNewbie) this.followGuide();
        this.refresh();
        this.props.taskTips = this.isWanted();
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnimOff(this.panel, SLIDE_MS, () => this.paint(), DIRECTION.negativeY, SLIDE_DISTANCE);
        const hideHud = (hide: boolean) => notifyMsg('handleEffect', { position: 'bottom', hide });
        hideHud(true);
        this.atEnd(() => hideHud(false));
        if (guide().isNewbie && guide().step < DESKS) exts.goBuildWater();
    }

    /** Called when `DecorationStoreC` has changed. */
    initComponentData() {
        this.props.taskTips = false;
        this.refresh();
        this.paint();
    }

    /** Selects another facility. */
    switch({ index }: { index: number }) {
        this.notifyGuide();
        if (index === this.props.currentIdx || (isSwitching && !guide().isNewbie)) return;
        isSwitching = true;
        setTimeout(() => {
            isSwitching = false;
        }, SWITCH_PAUSE_MS);
        const { areaPrefix, list } = this.props;
        const room = byNamegetRealPre(areaPrefix);
        if (room) Interaction.cameraMoveToTarget(getRealSecondPrePRS(room, list[index]), false);
        this.props.currentIdx = index;
        this.props.taskTips = this.isWanted();
        this.props.nodeName = '';
        TemporaryModelManage.switchTemporaryModel(areaPrefix, this.chosen.uname);
        this.refresh();
        this.paint();
    }

    /** Called when the player taps beside the page. */
    close() {
        if (!guide().isNewbie) this.autoClose();
    }

    /** Closes the open room, and with it this page. */
    autoClose() {
        Interaction.senceHandleClick();
    }

    /** Closes the page at once because a new room page opens. The camera isn't reset: it moves to the new room. */
    closeReplaced() {
        this.isReplaced = true;
        this.ok?.();
    }

    closePage() {
        this.slideAway(SLIDE_DISTANCE);
    }

    setBuildStep(step: number) {
        this.props.buildStep = step;
        this.paint();
    }

    private get chosen() {
        return this.props.decoration[this.props.currentIdx];
    }

    private refresh() {
        const { list, areaPrefix } = this.props;
        const { info } = save_con.world.single(DecorationStoreC);
        const read = () => {
            this.props.decoration = facilitiesOf(list, areaPrefix, areaFacilities, info);
        };
        read();
        const { isNewbie } = guide();
        if (isNewbie && addMissingMoney(nextRowOf(areaFacilities, this.chosen)?.condition.at(-1)?.v ?? 0)) read();
        this.props.totalAddition = additionsOfRoom(areaFacilities, info);
        this.props.lockProcess = completionOf(this.props.decoration, areaFacilities);
        this.props.singleAddition = additionsOf(this.chosen, areaFacilities, info);
    }

    /** Whether the player was led to the selected facility. If several names match, the last one counts. */
    private isWanted() {
        const { decoration, nodeName } = this.props;
        return !!nodeName && decoration.filter((one) => nodeName.includes(one.nodeName)).at(-1) === this.chosen;
    }

    private followGuide() {
        const { step } = guide();
        removeRoomGuide();
        if (step >= DESKS) this.props.buildStep = step - DESKS;
        const index = this.props.list.findIndex(({ nodeName }) => nodeName === pieceAt(step)?.nodeName);
        if (index >= 0) this.props.currentIdx = index;
    }

    private notifyGuide() {
        if (guide().isNewbie) exts.goBuildWater();
    }
}

const openPage = () => unlockForelet.getWidget(NAME) as Unlock | undefined;

export const closeUnlock = () => openPage()?.autoClose();

register('buildStep', (step) => openPage()?.setBuildStep(step));
