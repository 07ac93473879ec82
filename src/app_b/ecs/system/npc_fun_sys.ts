import { NpcType } from 'app_b/constant/npc_con';
import { SchoolSkillC, StopClassInfoC } from 'app_b/ecs/component/class_store_c';
import {
    NpcBehaviorEndCmdC,
    NpcCreateCmdC,
    NpcDestroyCmdC,
    NpcExpressionCmdC,
    NpcKnowledgeDirtyCmdC,
    NpcMoodVariationCmdC,
} from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcDirectionC, NpcFreeDataC, NpcIdxC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import {
    NpcStoreAchievementC,
    NpcStoreAttrC,
    NpcStoreBehaviorDataC,
    NpcStoreC,
    NpcStoreFreeDataC,
    NpcStoreMoodC,
    NpcStorePositionC,
    NpcStoreSpecialStateC,
} from 'app_b/ecs/component/npc_store_c';
import { EffectPlayCmdC, NpcDirectionShowCmdC, TipShowCmdC, UseDirectionC } from 'app_b/ecs/component/scene_fun_c';
import { BuffCmdSingle } from 'app_b/ecs/component/school_cmd_c';
import { KnowledgeChangeCmdC } from 'app_b/ecs/component/school_fun_c';
import { TrrigleDialog } from 'app_b/ecs/component/school_show_c';
import {
    CurrencyStoreC,
    DecorationStoreC,
    KnowledgeC,
    MarketMoneyC,
    NewBieStepStorC,
} from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { addedBySkill } from 'app_b/scene/manage/npc_skill_manage';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { pickByLife } from 'app_b/utils/dice_tool';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { CreateType, FilterAppointNpc, getNpcPid, newLoadNpcIdx } from 'app_b/utils/npc_fun_tool';
import { destroyPreCmd, loadPreCmd, npcRelationPre } from 'app_b/utils/school_scene_tool';
import { HIRED, people } from 'content/prefabs/people';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { Entity, listenModify, type Multi, type World } from 'zu_utils/util/ecs';
import { findArrival } from './npc_arrival';

/** Stores that hold saved data by character name. */
const RECORDS = [
    NpcStoreFreeDataC,
    NpcStoreBehaviorDataC,
    NpcStoreSpecialStateC,
    NpcStorePositionC,
    NpcStoreMoodC,
    NpcStoreAttrC,
    NpcStoreAchievementC,
    StopClassInfoC,
];

/** Fixed models, by type and index. The guides refer to the first two students by name. */
const KNOWN_MODELS: Record<string, string> = {
    [`${NpcType.stu} 1`]: 'p_mod_student01',
    [`${NpcType.stu} 2`]: 'p_mod_student02',
    [`${NpcType.par} 1`]: 'p_mod_teacher02',
};

/** "school01$", the prefab id (usually ending with two digits, five for hired staff), and the index. */
const NAME = /^school01\$(\D+hired\d{5}|\D+\d\d(?=\d)|\D+)(\d+)$/;

/** Id of the chefs' skill that increases the income from each meal. */
const DELICIOUS = 103002;
/** Id of the clerks' skill that increases the income from each enrolment. */
const FAMOUS = 102002;

const EATING_CARD = 1;

/** The student that the library guide sends to read, and the dialogue that starts afterwards. */
const LIBRARY_GUIDE = { student: 'school01$p_mod_student03300', dialogId: 111 };

interface Result {
    eid: number;
    state: string;
    success?: boolean;
}

/** Creates and removes characters, and applies the results of what students have done. */
export class NpcLogicSys {
    declare private world: World;
    declare private freeData: Multi<NpcFreeDataC>;
    declare private types: Multi<NpcTypeC>;
    declare private states: Multi<BehaviorState>;
    declare private index: PreferbEntytyIndex;
    declare private roster: NpcStoreC;

    setup(world: World) {
        this.world = world;
        this.freeData = world.fetchData(Entity, NpcFreeDataC);
        this.types = world.fetchData(Entity, NpcTypeC);
        this.states = world.fetchData(Entity, BehaviorState);
        this.index = this.world.single(PreferbEntytyIndex);
        this.roster = this.world.single(NpcStoreC);
    }

    // ---- new characters

    @listenModify(NpcCreateCmdC)
    creatNpcPreData() {
        const command = this.world.single(NpcCreateCmdC);
        const { info, createNpcInitInfo: character } = command;
        if (!info) return;
        const { npcType: type, position } = info;
        const isKnown = !!character.uname;
        if (isKnown) this.readName(type, character);
        else this.nameNewcomer(type, character);
        const { idx = 1, pid = '', uname = '' } = character;
        const { isNewbie } = this.world.single(NewBieStepStorC);
        const arrival = findArrival({ type, idx, uname, behavior: info.behavior, isNewbie });
        CreateType.stateC(arrival.behavior);
        loadPreCmd(this.world.single(SpriteCmd), pid, uname, [position ?? arrival.position, [0, 0, 0], [1, 1, 1]]);
        const eid = this.index.getEntryByUname(uname) ?? 0;
        const data = this.freeData.get(eid);
        if (data) npcRelationPre(data.getAllFreeData());
        this.roster.setNpcMap(uname, type);
        if (data && isKnown) this.settleIn(eid, type, data);
        command.clearBeforeData();
        this.greet(eid, type);
    }

    /** Names a new character, and deletes the saved data of an earlier character with that name. */
    private nameNewcomer(type: number, character: NpcCreateCmdC['createNpcInitInfo']) {
        character.idx = newLoadNpcIdx(this.roster.npcNum, type);
        const own = HIRED + character.cfgId;
        character.pid =
            people.find(({ id }) => id === own)?.id ??
            KNOWN_MODELS[`${type} ${character.idx}`] ??
            getNpcPid(type, character.idx);
        character.uname = `school01$${character.pid}${character.idx}`;
        for (const Records of RECORDS)
            this.world.single<{ delete(uname: string): void }>(Records).delete(character.uname);
    }

    /** Reads prefab id and index from a given name, such as that of a restored character. */
    private readName(type: number, character: NpcCreateCmdC['createNpcInitInfo']) {
        const [, pid, idx] = NAME.exec(character.uname ?? '') ?? [];
        character.idx = Number(idx ?? 1);
        character.pid = pid ?? getNpcPid(type, character.idx);
        const inUse = this.roster.npcNum.get(type) ?? [];
        if (!inUse.includes(character.idx)) inUse.push(character.idx);
        this.roster.npcNum.set(
            type,
            inUse.sort((a, b) => a - b),
        );
    }

    /** Resets what a restart has interrupted, and adds an enrolled student to the list of its class. */
    private settleIn(eid: number, type: number, data: NpcFreeDataC) {
        data.setBehavior('timeInfo', null);
        // A student who was in the Thinking room or had run away takes part in the day again.
        for (const flag of ['onGuide', 'punish', 'isTruancy'] as const) data.setSpecial(flag, false);
        if (type !== NpcType.stu || data.getFreeData('enrolment') !== '1') return;
        const isSeated = this.world
            .single(DecorationStoreC)
            .getUnlockList()
            .includes(data.getFreeData('classDesk') ?? '');
        if (isSeated && data.getSpecialState('notDesk')) data.setSpecial('notDesk', false);
        this.world.single(KnowledgeC).addStuNum(data.getFreeData('classRoom') ?? '', eid);
    }

    /** Marks the sponsor and parents for the player. Called again when an opening school can show labels. */
    greet(eid: number, type: number) {
        if (type === NpcType.rew) this.world.single(EffectPlayCmdC).appointEffcet(eid, 'eff_songqian');
        if (type === NpcType.par)
            this.world.single(TipShowCmdC).setTip(eid, '', 'staticText', 0, 'parent', 2, '#ffffff');
    }

    // ---- removed characters

    @listenModify(NpcDestroyCmdC)
    destroyNpcPreData() {
        const removed = this.findTargets(this.world.single(NpcDestroyCmdC).info ?? {}).map((uname) =>
            this.remove(uname),
        );
        for (const data of removed) if (data) npcRelationPre(data, false);
    }

    private findTargets({ npcType, uname, eid }: { npcType?: number; uname?: string; eid?: number }): string[] {
        const roster = this.roster.getNpcMap();
        if (npcType) return [...roster.keys()].filter((name) => roster.get(name) === npcType);
        if (uname) return [uname];
        if (eid) return [this.index.getUnameByEntry(eid) ?? ''];
        return [...roster.keys()];
    }

    private remove(uname: string) {
        const eid = this.index.getEntryByUname(uname);
        if (!eid) return undefined;
        const type = this.types.get(eid)?.ftype ?? 0;
        const idx = this.world.fetchData(Entity, NpcIdxC).get(eid)?.idx ?? 0;
        const data = this.freeData.get(eid)?.getAllFreeData();
        if (type === NpcType.stu) this.forgetStudent(uname, eid, data?.get('classRoom') as string);
        destroyPreCmd(this.world.single(PreferbEntytyDestroyCmdC), uname);
        this.roster.remove(uname, idx, type);
        return data;
    }

    private forgetStudent(uname: string, eid: number, room: string) {
        for (const Records of RECORDS) this.world.single<{ delete(uname: string): void }>(Records).delete(uname);
        this.world.single(KnowledgeC).deleteStu(room, eid);
    }

    // ---- what students have done

    @listenModify(NpcBehaviorEndCmdC)
    stuBehaviorEnd() {
        const result = this.world.single(NpcBehaviorEndCmdC).get();
        if (!result || this.types.get(result.eid)?.ftype !== NpcType.stu) return;
        const { eid, state, success } = result;
        if (success) ENDS[state]?.(this, result);
        else if (state === 'eat_used') this.changeMood({ eid, state, success: false });
        if (!SHOWN_ENDS.includes(state)) return;
        this.world.single(NpcExpressionCmdC).setExpression(eid, success ? 'happy' : 'angry', state === 'shop_used');
    }

    changeMood(result: Result) {
        this.world.single(NpcMoodVariationCmdC).info = result;
    }

    earn(eid: number, amount: number) {
        if (!amount) return;
        this.world.single(CurrencyStoreC).changeMoney(amount);
        this.world.single(TipShowCmdC).setTip(eid, `+${amount}`, 'dynamicText', 300, 'qian_hei', 4);
        this.world.single(EffectPlayCmdC).appointEffcet(eid, 'eff_money');
    }

    sellMeal(eid: number) {
        const { consumer } = this.world.single(EconomyC).getAllEconomyInfo().income.random;
        const amount = consumer + addedBySkill(this.world.single(SchoolSkillC), DELICIOUS);
        this.world.single(BuffCmdSingle).setInfo(EATING_CARD, null);
        this.earn(eid, amount);
    }

    enrol(eid: number) {
        const { tuition } = this.world.single(EconomyC).getAllEconomyInfo().income.random;
        this.earn(eid, tuition + addedBySkill(this.world.single(SchoolSkillC), FAMOUS));
    }

    /** Adds a payment to the shop's till. Then sends a random resting character shopping. */
    shop() {
        const { extra } = this.world.single(EconomyC).getAllEconomyInfo().income.random;
        if (extra) this.world.single(MarketMoneyC).addMoney(extra);
        const resting = [...this.states.iter().values()].filter((state) => state.get() === 'go_rest');
        if (resting.length > 0) pickByLife(resting).set('go_shop');
    }

    learn(eid: number) {
        const subject = SubjectManage.getCurrSubject();
        const teacher = FilterAppointNpc.finTeacherIdByStuId(eid, subject, [this.freeData, this.types]);
        if (teacher) this.world.single(KnowledgeChangeCmdC).addknow(eid, teacher);
        this.world.single(KnowledgeC).addStuNum(this.freeData.get(eid)?.getFreeData('classRoom') ?? '', eid);
        this.world.single(StopClassInfoC).setMap(this.index.getUnameByEntry(eid) ?? '', !teacher);
    }

    read(eid: number) {
        const { libraryStep } = this.world.single(NewBieStepStorC);
        const isGuide = isUnderWay(libraryStep) && this.index.getUnameByEntry(eid) === LIBRARY_GUIDE.student;
        if (isGuide) this.world.single(TrrigleDialog).dialogId = LIBRARY_GUIDE.dialogId;
    }

    // ---- other commands from behaviours and rules

    @listenModify(NpcExpressionCmdC)
    stuAddExpression() {
        const expression = this.world.single(NpcExpressionCmdC).getExpression();
        if (!expression?.eid) return;
        this.world.single(EffectPlayCmdC).appointEffcet(expression.eid, 'eff_biaoqing', expression.state);
    }

    @listenModify(NpcKnowledgeDirtyCmdC)
    stuAddKnowledgeDirty() {
        const { eid, add } = this.world.single(NpcKnowledgeDirtyCmdC).info ?? {};
        const room = eid ? this.freeData.get(eid)?.getFreeData('classRoom') : undefined;
        if (!eid || !room) return;
        const knowledge = this.world.single(KnowledgeC);
        if (add) knowledge.addStuNum(room, eid);
        else knowledge.deleteStu(room, eid);
    }

    @listenModify(NpcDirectionShowCmdC)
    npcToTurn() {
        const { eid, target } = this.world.single(NpcDirectionShowCmdC).data ?? {};
        const component = eid ? this.world.fetchData(Entity, NpcDirectionC).get(eid) : undefined;
        if (component && target) component.value = this.world.single(UseDirectionC).get(target);
    }
}

/** Handlers for what a student has finished: an activity or the enrolment. */
const ENDS: Record<string, (school: NpcLogicSys, result: Result) => void> = {
    eat_used(school, result) {
        school.sellMeal(result.eid);
        school.changeMood(result);
    },
    shop_used: (school) => school.shop(),
    enrolment: (school, { eid }) => school.enrol(eid),
    class_sit(school, result) {
        school.learn(result.eid);
        school.changeMood(result);
    },
    palyground_used: (school, result) => school.changeMood(result),
    shujia_used: (school, { eid }) => school.read(eid),
};

/** Activities after which the student shows a happy or an angry face. */
const SHOWN_ENDS = ['palyground_used', 'eat_used', 'paycost_used', 'shop_used'];
