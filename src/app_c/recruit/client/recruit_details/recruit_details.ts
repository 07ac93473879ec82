import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { RefreshRecruitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { type RedPoint, RedPointState } from 'app_b/ecs/component/school_show_c';
import { table } from 'app_b/ecs/utils/cfg_tool';
import { EconomyC } from 'app_b/scene/component/school_c';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { guide, isGuided } from 'app_c/decoration/guides';
import { type Staff, staffOfType } from 'app_c/recruit/staff';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { Forelet } from 'zu_gui/widget/forelet';

export const SwitchBtn = { Recruit: 1, Store: 2 } as const;

const BADGES: Record<number, RedPoint> = { [NpcType.tea]: 'tea', [NpcType.che]: 'chef', [NpcType.fin]: 'fin' };

/** The groups of the staff, and how many places each has. */
const GROUPS = [
    { type: '老师', npcType: NpcType.tea, places: 12 },
    { type: '财务', npcType: NpcType.fin, places: 1 },
    { type: '厨师', npcType: NpcType.che, places: 3 },
];

/** A post that the school recruits for. */
export interface Job {
    name: string;
    des: string;
    type: number;
    /** Number of employees who hold this post. */
    num: number;
    tips: boolean;
}

export interface Group {
    type: string;
    /** Null for an empty place. */
    info: (Staff | null)[];
}

interface Props {
    /** The post to point at, 0 for none. */
    npcType: number;
    btn: number;
    isNewbie: boolean;
    /** Toggled by each refresh, so that the lists are painted again. */
    dirty: boolean;
    npcTypeList: Job[];
    hasNpcList: Group[];
    currNum: number;
    totalNum: number;
    spend: number;
}

export const recruitDetailsForelet = new Forelet();

/** Staff screen: the posts for which the school recruits, and its employees. */
export class RecruitDetails extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        Object.assign(this.props, {
            dirty: false,
            isNewbie: guide().isNewbie,
            btn: this.props.btn ?? SwitchBtn.Recruit,
        });
        this.init();
        this.renewCandidates();
        followSchool(this, waitWidgetName.npcList, recruitDetailsForelet);
        register('ev-closeReDe', () => this.closeNewbiePage(), this);
    }

    /** Called after the player has hired or dismissed an employee. */
    refresh() {
        this.init();
        this.props.dirty = !this.props.dirty;
        this.paint();
    }

    switchBtn(btn: number) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        if (!this.isLocked) this.show(btn);
    }

    /** Shows the posts and points at one of them. Called for a tap on an unlocked empty place. */
    switchPage({ npcType }: { npcType?: number }) {
        if (npcType) this.props.npcType = npcType;
        this.show(SwitchBtn.Recruit);
    }

    appoint({ index, typeIdx }: { index: number; typeIdx: number }) {
        if (guide().isNewbie && index !== 0) return;
        const currNpc = this.props.hasNpcList[typeIdx].info[index];
        if (currNpc) popNew('app_c-recruit-client-npc_details-npc_details', { currNpc });
    }

    closePage() {
        if (!this.isLocked) this.closeNewbiePage();
    }

    closeNewbiePage() {
        this.ok?.();
    }

    /**
     * Whether a guide keeps the player here until the post that it names is selected. If it names none, the player may
     * leave.
     */
    private get isLocked() {
        return isGuided() && this.props.npcTypeList.some(({ type }) => type === this.props.npcType);
    }

    private show(btn: number) {
        this.props.btn = btn;
        this.paint();
    }

    private init() {
        const { world } = save_con;
        const { npcNum } = world.single(NpcStoreC);
        const badges = world.single(RedPointState).getRedPoint();
        // The table also lists a guard, but the school can't hire one.
        const jobs = [...table(RecruitCfg).values()].filter(({ limit }) => limit > 0);
        const npcTypeList = jobs.map(({ name, des, npcType: type }) => {
            const num = npcNum.get(type)?.length ?? 0;
            return { name, des, type, num, tips: num === 0 || !!badges.get(BADGES[type]) };
        });
        const staff = GROUPS.map(({ npcType }) => staffOfType(world, npcType));
        const hasNpcList = GROUPS.map(({ type, places }, i) => {
            const empty = Array<null>(Math.max(places - staff[i].length, 0)).fill(null);
            return { type, info: [...staff[i], ...empty] };
        });
        Object.assign(this.props, {
            npcTypeList,
            hasNpcList,
            currNum: staff.flat().length,
            totalNum: GROUPS.reduce((sum, { places }) => sum + places, 0),
            spend: getHourlySpend(world.single(EconomyC)),
        });
    }

    /** Draws new candidates for the lists that have expired. */
    private renewCandidates() {
        const { time } = save_con.world.single(RecruitListStoreC);
        const order = save_con.world.single(RefreshRecruitCmdC);
        for (const [type, seconds] of [...time]) if (seconds <= 0) order.info = { type, isAd: false };
    }
}
