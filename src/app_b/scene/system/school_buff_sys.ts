import { getMap } from 'app_a/util/cfg_map';
import { BuffCfg, CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import { FIRSTCLASS, SECONDCLASS, THIRDCLASS } from 'app_b/constant/school_con';
import { SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { NpcAttrC, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { BuffCmdSingle, BuffUpdataCmdSingle } from 'app_b/ecs/component/school_cmd_c';
import { AcheveBindClassC, GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { BUFFDURATIONTYPE, type Buff, BuffC } from 'app_b/scene/component/buff_c';
import { CardInfoSingle } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { findBuffEffect } from 'app_b/scene/manage/buff_manage';
import { findSkill } from 'app_b/scene/manage/npc_skill_manage';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { getSubject, timeAfter } from 'app_b/utils/school_time_tool';
import { FrameTime } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import {
    Entity,
    listenModify,
    type ModifyEvent,
    type Multi,
    read,
    type Single,
    type World,
    write,
} from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/system/school_buff_sys';

/** The subject is chosen one second before each lesson. */
const SUBJECT_TIMES = [FIRSTCLASS - 1, SECONDCLASS - 1, THIRDCLASS - 1];

const FOR_EVER = -1;

const makeBuff = ({ id, eventName, probability, income, executionTimes }: BuffCfg): Buff => ({
    buffId: id,
    eventName,
    probability: probability || null,
    money: income || null,
    duration: executionTimes === FOR_EVER ? BUFFDURATIONTYPE.FOREVER : BUFFDURATIONTYPE.DISCONTINUOUS,
});

/** Applies lasting effects: the player's cards and the skills of the class masters. */
export class BuffSys {
    /** Restores today's last chosen subject, which isn't saved. */
    setup(world: World) {
        const { count, frameInterval } = world.single(FrameTime);
        const time = timeAfter(Math.ceil((count * frameInterval) / 1000));
        const settled = SUBJECT_TIMES.filter((second) => second <= time.sec).pop();
        if (settled) getSubject({ schoolTimeInfo: { ...time, sec: settled } });
    }

    @listenModify(BuffUpdataCmdSingle)
    @read(BuffUpdataCmdSingle, CardInfoSingle)
    @write(BuffC)
    updataBuff(
        _event: ModifyEvent,
        [{ data: command }, { data: album }]: [Single<BuffUpdataCmdSingle>, Single<CardInfoSingle>],
        [{ data: buffs }]: [Single<BuffC>],
    ) {
        const id = command.info ?? 0;
        const { level = 0 } = album.getCardInfo().get(id) ?? {};
        // Additional pieces raise the saved level above the last one in the table.
        const lastLevel = getMap(CardLevelCfg)?.size ?? 0;
        const card = getMap(CardCfg, id * 10 + Math.min(level, lastLevel));
        if (!card) return;
        const effects = card.affect.flatMap((buffId) => getMap(BuffCfg, buffId) ?? []).map(makeBuff);
        buffs.set(card.cardID, effects);
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('添加BUff', card.cardID, effects);
    }

    @listenModify(BuffCmdSingle)
    @read(BuffCmdSingle, BuffC)
    updateBuff(
        _event: ModifyEvent,
        [{ data: command }, { data: buffs }]: [Single<BuffCmdSingle>, Single<BuffC>],
        world: World,
    ) {
        const { buffId = 0, eid } = command.getInfo();
        for (const { eventName, probability, money } of buffs.get(buffId) ?? []) {
            findBuffEffect(eventName)?.(world, probability, money, eid);
        }
    }

    @listenModify(GlobalSchoolState)
    @read(GlobalSchoolState, SchoolSkillC, [Entity, NpcFreeDataC], [Entity, NpcTypeC], [Entity, NpcAttrC])
    @write(AcheveBindClassC)
    releaseSkill(
        _event: ModifyEvent,
        [{ data: school }, { data: skills }, freedata, npcType, npcAttr]: [
            Single<GlobalSchoolState>,
            Single<SchoolSkillC>,
            Multi<NpcFreeDataC>,
            Multi<NpcTypeC>,
            Multi<NpcAttrC>,
        ],
        [{ data: achevement }]: [Single<AcheveBindClassC>],
    ) {
        if (school.get() !== 'have_class') return;
        const subType = SubjectManage.getCurrSubject();
        for (const [classRoom, names] of skills.getSkill()) {
            for (const name of names) findSkill(name)?.({ subType, classRoom, freedata, npcType, npcAttr, achevement });
        }
    }

    @listenModify(TimelineC)
    @read(TimelineC)
    setSubject(_event: ModifyEvent, [{ data: timeline }]: [Single<TimelineC>]) {
        if (SUBJECT_TIMES.includes(timeline.schoolTimeInfo.sec)) getSubject(timeline);
    }
}
