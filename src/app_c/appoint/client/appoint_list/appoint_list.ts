import { save_con } from 'app_a/cmd/data_con';
import { popNew, popTip } from 'app_a/util/open';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { NpcType } from 'app_b/constant/npc_con';
import { AppointMasterCmdC, AppointNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcIdxC } from 'app_b/ecs/component/npc_fun_c';
import { AppointState, AppointStateFlag } from 'app_b/ecs/component/school_show_c';
import { getSkillCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { guide, isGuided, isLedToExam } from 'app_c/decoration/guides';
import { addMidEaxmStep, endExam, startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { recoveryMiddleEaxmNewbie } from 'app_c/newbie/client/dialogues_sys/recovery_newbie';
import { inColumns } from 'app_c/widget/tool/lines';
import { Forelet } from 'zu_gui/widget/forelet';
import { Entity } from 'zu_utils/util/ecs';
import { HandlerResult } from 'zu_utils/util/event';
import { candidatesFor, type PostKey, type Teacher, teacherOf } from './teacher';

const LINE = 306;
const MAX_HEIGHT = 940;

/** Steps of a guide within this screen. */
const Led = { choose: 1, readSkill: 2, appoint: 3 } as const;
/** `master` is the exam guide's step for the class master. The other two steps exist only within this screen. */
const Exam = { master: 8, choose: 9, appoint: 10 } as const;

const CHOOSE_CHINESE = 128000;
const CHOOSE_MASTER = 157000;
const APPOINT_MASTER = 158000;

interface Props {
    sub: PostKey;
    /** Index of the classroom. */
    classIdx: number;
    /** Entity id of the teacher who holds the post. */
    currId: number | null;
    info: Teacher[];
    currTea?: Teacher;
    select: number;
    isNewbie: boolean;
    midEaxmStep: number;
    isMidEaxmNewbie: boolean;
    newbieAppointStep: number;
    showSkill: boolean;
}

const showTip = (text: string) => popTip('app_a-widget-tips-tips', { text });

export const AppointListForelet = new Forelet();

/** Lets the player choose a teacher for a post in a classroom. */
export class AppointList extends WidgetWithDefaults<Props> {
    private isOpen = true;

    override create() {
        super.create();
        if (getSubjectCfg(NpcType.tea).size === 0 || getSkillCfg().size === 0) throw new Error('没有找到配置表');
        this.atEnd(() => {
            this.isOpen = false;
        });
        this.init();
        if (this.props.isNewbie) startDialog(CHOOSE_CHINESE);
        if (this.props.midEaxmStep === Exam.master) {
            startDialog(CHOOSE_MASTER);
            this.props.midEaxmStep = Exam.choose;
        }
    }

    get lines() {
        return inColumns(this.props.info);
    }

    get height() {
        return Math.min(MAX_HEIGHT, this.lines.length * LINE);
    }

    get post() {
        const { sub, classIdx } = this.props;
        const subject = sub === 'Chinese' ? '语文' : '数学';
        return {
            name: `${classIdx + 1}班.${sub === 'Master' ? '班主任' : subject}`,
            gift: sub === 'Master' ? '技能介绍' : `${subject}成绩`,
        };
    }

    switch(index: number) {
        const { isMidEaxmNewbie, sub, newbieAppointStep, currId, info } = this.props;
        if (isMidEaxmNewbie && sub === 'Master' && index === 1) return;
        if (newbieAppointStep === Led.appoint) return;
        const teacher = info[index];
        if (!teacher) return;
        if (teacher.subject && sub !== 'Master') return showTip('该老师已经被任命');
        if (currId) return showTip('请先卸任当前老师');
        Object.assign(this.props, { currTea: teacher, select: index });
        if (isMidEaxmNewbie && this.props.midEaxmStep === Exam.choose) {
            Object.assign(this.props, { newbieAppointStep: Led.readSkill, showSkill: true });
        } else if (this.isLed) {
            this.props.newbieAppointStep = Led.appoint;
        }
        this.paint();
    }

    clickSkill() {
        if (this.props.newbieAppointStep === Led.readSkill) {
            startDialog(APPOINT_MASTER);
            Object.assign(this.props, { newbieAppointStep: Led.appoint, midEaxmStep: Exam.appoint });
        }
        this.props.showSkill = false;
        this.paint();
        return HandlerResult.BREAK_OK;
    }

    appoint(isAppoint: boolean) {
        const { currTea, sub, classIdx, newbieAppointStep } = this.props;
        if (this.isLed && (!isAppoint || newbieAppointStep === Led.choose)) return;
        const idx = currTea && save_con.world.fetchData(Entity, NpcIdxC).get(currTea.id)?.idx;
        if (!idx) return;
        const { world } = save_con;
        const answer = world.single(AppointState);
        const before = answer.info;
        if (sub === 'Master') world.single(AppointMasterCmdC).appointMaster(idx, isAppoint);
        else world.single(AppointNpcCmdC).appointNpc(classIdx + 1, sub, idx, isAppoint);
        const isDone = answer.info !== before && answer.info?.state !== AppointStateFlag.appointErr;
        if (this.isLed && isDone) this.continueGuide();
        if (!isAppoint) this.props.currId = null;
        if (!this.isOpen) return;
        this.init();
        this.paint();
    }

    recruitTea() {
        if (isGuided()) return;
        popNew('app_c-recruit-client-recruit_details-recruit_details', { npcType: NpcType.tea });
        this.closePage();
    }

    closePage() {
        if (!this.isLed) this.closeNewbiePage();
    }

    closeNewbiePage() {
        this.ok?.();
    }

    private get isLed() {
        return this.props.isNewbie || this.props.isMidEaxmNewbie;
    }

    private init() {
        const { sub, classIdx, currId } = this.props;
        const { isNewbie, middleEaxmStep } = guide();
        const info = candidatesFor(save_con.world, sub, classIdx);
        Object.assign(this.props, {
            info,
            currTea: currId ? teacherOf(save_con.world, currId) : undefined,
            select: info.findIndex(({ id }) => id === currId),
            isNewbie,
            midEaxmStep: middleEaxmStep,
            isMidEaxmNewbie: isLedToExam(),
            newbieAppointStep: Led.choose,
            showSkill: false,
        });
    }

    /** Continues the guide after the appointment. */
    private continueGuide() {
        this.closeNewbiePage();
        if (!this.props.isMidEaxmNewbie) pauseFrameTime(false);
        else if (this.props.sub === 'Master') endExam();
        else {
            addMidEaxmStep();
            recoveryMiddleEaxmNewbie(guide());
        }
    }
}
