import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC, SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { NpcCreateCmdC, NpcDestroyCmdC, RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC, NpcIdxC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { RefreshRecruitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { RecruitNpcState, RecruitNpcStateFlag } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { firstStars, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { EconomyC } from 'app_b/scene/component/school_c';
import { getTotalIncome } from 'app_b/widget/economy/economy_tool';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity, type World } from 'zu_utils/util/ecs';
import { finishRooms } from './logic_building';
import { clearPosts, eventsOf } from './logic_posts';
import { getRecruitCfg } from './logic_util';

/** Number of teachers that the school can employ per classroom. */
const TEACHERS_PER_ROOM = 2;

const rowOf = (type: number, id: number) => getSubjectCfg(type)?.get(id);

const namesOf = (world: World, type: number): string[] =>
    [...world.single(NpcStoreC).getNpcMap()].filter(([, one]) => one === type).map(([uname]) => uname);

function findPerson(world: World, uname: string) {
    const eid = world.single(PreferbEntytyIndex).getEntryByUname(uname) ?? 0;
    const data = world.fetchData(Entity, NpcFreeDataC).get(eid);
    const type = world.single(NpcStoreC).getNpcMap().get(uname);
    if (!data || type === undefined) return undefined;
    const idx = world.fetchData(Entity, NpcIdxC).get(eid)?.idx ?? 0;
    return { type, idx, data, row: rowOf(type, Number(data.getFreeData('cfgId'))) };
}

const isBankrupt = (world: World) =>
    getTotalIncome(world.single(EconomyC)) <= 0 && world.single(CurrencyStoreC).hasCurrency() <= 0;

/**
 * Runs a command that follows from a command of the player, without writing it to the log: a replay of the player's
 * command runs this one again.
 */
function asConsequence(world: World, command: () => void) {
    const frame = world.single(FrameTime);
    const { running } = frame;
    frame.running = true;
    try {
        command();
    } finally {
        frame.running = running;
    }
}

type Order = NonNullable<RecruitNpcCmdC['info']>;
type Answer = RecruitNpcState['info'];
type Job = NonNullable<ReturnType<typeof getRecruitCfg>>;
type Person = NonNullable<ReturnType<typeof rowOf>>;

/** Hires a candidate or dismisses an employee. */
export function recruitOrDismiss(world: World) {
    const order = world.single(RecruitNpcCmdC).get();
    if (!order) return;
    finishRooms(world);
    const answer = order.isRecruit ? recruit(world, order) : dismiss(world, order);
    if (answer) world.single(RecruitNpcState).info = answer;
}

function recruit(world: World, { npcType, id }: Order): Answer {
    const [job, person] = [getRecruitCfg(npcType), rowOf(npcType, id)];
    if (!job || !person) return { state: RecruitNpcStateFlag.errorNpcType };
    const staff = namesOf(world, npcType);
    const refusal = findRefusal(world, job, person, staff);
    if (refusal) return { state: refusal };
    hire(world, job, person);
    const { name, image, pay } = person;
    const level = firstStars(person);
    const data = { num: staff.length, beforeRoom: job.beforeRoom, type: job.npcType, level, name, image, pay };
    return { state: RecruitNpcStateFlag.success, data };
}

function dismiss(world: World, { npcType, id, uname }: Order): Answer {
    const job = getRecruitCfg(npcType);
    if (!job || !rowOf(npcType, id)) return { state: RecruitNpcStateFlag.errorNpcType };
    const staff = namesOf(world, npcType);
    if (staff.length === 0) return { state: RecruitNpcStateFlag.errHaveNpc };
    // Logs of older versions contain other names for some employees, who are found by their id instead.
    const name = staff.includes(uname) ? uname : staff.find((one) => findPerson(world, one)?.row?.id === id);
    if (!name || !removeEmployee(world, name)) return undefined;
    const data = { num: staff.length - 1, beforeRoom: job.beforeRoom, type: job.npcType };
    return { state: RecruitNpcStateFlag.dismiss, data };
}

function findRefusal(world: World, job: Job, { id, needMoney }: Person, staff: string[]): number | undefined {
    // The same person can't be hired twice, for example by a double tap.
    const isHere = staff.some((uname) => findPerson(world, uname)?.row?.id === id);
    if (staff.length >= job.limit || isHere) return RecruitNpcStateFlag.numIsMax;
    if (!world.single(CurrencyStoreC).canPay(needMoney)) return RecruitNpcStateFlag.errorCurrency;
    if (job.beforeRoom && !hasRoom(world, job, staff.length)) return RecruitNpcStateFlag.errorCondition;
    return isBankrupt(world) ? RecruitNpcStateFlag.errIncome : undefined;
}

function hasRoom(world: World, { npcType, beforeRoom }: Job, count: number): boolean {
    const built = world.single(DecorationStoreC).getUnlockList();
    if (npcType !== NpcType.tea) return built.includes(beforeRoom);
    const classroom = new RegExp(beforeRoom);
    return TEACHERS_PER_ROOM * built.filter((uname) => classroom.test(uname)).length > count;
}

function hire(world: World, { npcType, initState }: Job, { id, needMoney, pay, skill }: Person) {
    world.single(CurrencyStoreC).changeMoney(needMoney, false);
    world.single(EconomyC).spendInfoUpdata(pay);
    const lists = world.single(RecruitListStoreC);
    const others = (lists.info.get(npcType) ?? []).filter((candidate) => candidate !== id);
    lists.setInfo(npcType, others);
    if (npcType !== NpcType.tea && skill.length > 0) {
        world.single(SchoolSkillC).setOtherSkill(skill[0], eventsOf(skill));
    }
    const creation = world.single(NpcCreateCmdC);
    creation.createNpcInitInfo.cfgId = id;
    creation.createNpc(initState, npcType);
    // Must run after the hire, because new candidates are drawn from those who don't work here yet.
    if (others.length === 0) {
        asConsequence(world, () => {
            world.single(RefreshRecruitCmdC).info = { type: npcType, isAd: false };
        });
    }
}

/** Removes an employee, including posts, skills and wage. Returns false if there is none of this name. */
function removeEmployee(world: World, uname: string): boolean {
    const person = findPerson(world, uname);
    if (!person) return false;
    const { type, idx, data, row } = person;
    if (type === NpcType.tea) {
        clearPosts(world, idx, data);
        data.deleteFreeData();
    }
    if (row) world.single(EconomyC).spendInfoUpdata(-row.pay);
    if (type !== NpcType.tea && row?.skill.length) endSkill(world, uname, row.skill[0]);
    world.single(NpcDestroyCmdC).info = { uname };
    return true;
}

/** Ends the skill of an employee who leaves, unless another employee has it too. */
function endSkill(world: World, leaver: string, first: number) {
    const others = [...world.single(NpcStoreC).getNpcMap().keys()].filter((uname) => uname !== leaver);
    const skills = others.map((uname) => findPerson(world, uname)?.row?.skill ?? []);
    const left = skills.filter(([skill]) => skill === first).pop();
    world.single(SchoolSkillC).setOtherSkill(first, eventsOf(left ?? []));
}

// ---- when there is no money left

const CLASSROOM = /school01\$cla\d\d/;

/** Whether one more employee of a type may stay, given the number who stay already and the number of classrooms. */
const MAY_STAY: Record<number, (count: number, classrooms: number) => boolean> = {
    [NpcType.tea]: (count, classrooms) => count < classrooms,
    [NpcType.che]: (count, classrooms) => 2 * count < classrooms,
    [NpcType.fin]: (count, classrooms) => 2 * count < classrooms,
    [NpcType.gua]: (count, classrooms) => count < classrooms,
};

/** Types of staff that a bankrupt school dismisses in turn, one employee at a time. */
const DISMISSAL_ORDER = [NpcType.fin, NpcType.che, NpcType.tea];

/** If the school is bankrupt, dismisses surplus staff, then others one at a time while it is still bankrupt. */
export function dismissForDebt(world: World) {
    if (!isBankrupt(world)) return;
    const built = world.single(DecorationStoreC).getUnlockList();
    const classrooms = built.filter((uname) => CLASSROOM.test(uname)).length;
    const kept = new Map<number, string[]>(Object.keys(MAY_STAY).map((type) => [Number(type), []]));
    for (const [uname, type] of [...world.single(NpcStoreC).getNpcMap()]) {
        const group = kept.get(type);
        if (group && MAY_STAY[type](group.length, classrooms)) group.push(uname);
        else if (group) removeEmployee(world, uname);
    }
    for (let turn = 0; isBankrupt(world) && DISMISSAL_ORDER.some((type) => kept.get(type)?.length); turn++) {
        const last = kept.get(DISMISSAL_ORDER[turn % DISMISSAL_ORDER.length])?.pop();
        if (last) removeEmployee(world, last);
    }
    world.single(RecruitNpcState).info = { state: RecruitNpcStateFlag.notMoney };
}
