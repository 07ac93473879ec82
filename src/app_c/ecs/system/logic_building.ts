import { WaitStateFlag } from 'app_b/constant/school_con';
import { UnlockBreakC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { AreaRoomUnlockCmd, FacilitiesUnlockCmd } from 'app_b/ecs/component/school_cmd_c';
import {
    BehaviorUseTime,
    GlobalSchoolState,
    LoginMainEndCmdC,
    SceneDataUpdateLoadCmdC,
    UnlockAreaRoomControlCmdC,
} from 'app_b/ecs/component/school_fun_c';
import { FacilitiesStateFlag, FacilitiesUnlockState } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import { changeNpcState, hasEnrolled } from 'app_b/scene/behavior_node/nodeTree_tool';
import { EconomyC, EmotionControlC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { initSchoolMoodAccumulation } from 'app_b/utils/npc_fun_tool';
import { getDecorationListAttribute, getRoomDesignatedGrade } from 'app_b/utils/school_decoration_tool';
import { areaLockSuccess } from 'app_b/utils/school_scene_tool';
import { addIcome, incomeByRoom } from 'app_b/widget/economy/economy_tool';
import { NodeLib } from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { ZUSYS } from 'zu_sys/index';
import { Entity, type World } from 'zu_utils/util/ecs';
import { getAreaFacilitiesListCfg } from './logic_util';

const MODULE = 'app_c/ecs/system/logic_building';

const MONEY = 1;
const MAX_LEVEL = 3;

const priceOf = (conditions: readonly { k: number; v: number | string }[]) =>
    Number(conditions.find(({ k }) => k === MONEY)?.v ?? 0);

// ---- rooms

/** Sells a room. In a replay it is built immediately; otherwise its construction is shown first. */
export function unlockRoom(world: World) {
    const { areaPrefix, rayId, pos } = world.single(AreaRoomUnlockCmd).info;
    const plan = areaPrefix ? getRoomPlanCfg(areaPrefix) : undefined;
    if (!plan) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('无效区域配置', areaPrefix);
        return;
    }
    const { uname, deblocking, effPid, playAnimationUname } = plan;
    const control = world.single(UnlockAreaRoomControlCmdC);
    const currency = world.single(CurrencyStoreC);
    const rooms = [...world.single(DecorationStoreC).getUnlockList(), ...control.building];
    if (rooms.includes(uname)) return control.setInfo(WaitStateFlag.error);
    for (const { k, v } of deblocking) {
        if (k === MONEY && !currency.canPay(v)) return control.setInfo(WaitStateFlag.moneyErr);
        if (k !== MONEY && !rooms.includes(v)) return control.setInfo(WaitStateFlag.beforeErr);
    }
    const isLive = world.single(LoginMainEndCmdC).state;
    if (isLive) control.building.add(uname);
    currency.changeMoney(priceOf(deblocking), false);
    if (!isLive) finishRoom(world, uname);
    control.setInfo(WaitStateFlag.pending, { hammerPos: pos, rayId, effPid, realPreUname: uname, playAnimationUname });
}

/** Adds a purchased room to the school. */
export function finishRoom(world: World, uname: string) {
    const decoration = world.single(DecorationStoreC);
    world.single(UnlockAreaRoomControlCmdC).building.delete(uname);
    if (decoration.getUnlockList().includes(uname)) return;
    const destroy = world.single(PreferbEntytyDestroyCmdC);
    const load = world.single(SceneDataUpdateLoadCmdC);
    const economy = world.single(EconomyC);
    areaLockSuccess(uname, [decoration, destroy, load, economy], [world.single(NodeLib)]);
    updateRoomSums(world);
}

/**
 * Finishes the rooms under construction. Call this first in a command whose result depends on finished rooms: a replay
 * builds rooms at once, and must give every command the same result as before.
 */
export function finishRooms(world: World) {
    for (const uname of world.single(UnlockAreaRoomControlCmdC).building) finishRoom(world, uname);
}

/** Recalculates the income and the mood effect of the rooms. Must run after `DecorationStoreC` has changed. */
function updateRoomSums(world: World) {
    world.single(EconomyC).roomEconomyInfoUpdata(incomeByRoom());
    initSchoolMoodAccumulation(world.single(EmotionControlC));
}

// ---- facilities

/** Sells a facility, or the next level of one. */
export function unlockFacility(world: World) {
    const order = world.single(FacilitiesUnlockCmd).info;
    if (!order) return;
    finishRooms(world);
    const { areaPrefix, uname, pid } = order;
    const result = world.single(FacilitiesUnlockState);
    const decoration = world.single(DecorationStoreC);
    const currency = world.single(CurrencyStoreC);
    const level = decoration.info.decorationLevel.get(uname);
    const refuse = (state: number) => {
        result.info = { state };
    };
    if (level && level >= MAX_LEVEL) return refuse(FacilitiesStateFlag.isMax);
    const next = (level ?? 0) + 1;
    const row = getRoomDesignatedGrade(getAreaFacilitiesListCfg(areaPrefix), next, pid, areaPrefix, uname);
    if (!row) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('设施配置表错误');
        return;
    }
    if (!decoration.getUnlockList().includes(areaPrefix)) return refuse(FacilitiesStateFlag.condition);
    const price = priceOf(row.condition);
    if (!currency.canPay(price)) return refuse(FacilitiesStateFlag.moneyErr);

    currency.changeMoney(price, false);
    const income = getDecorationListAttribute([row]);
    if (income.size > 0) addIcome(income, world.single(EconomyC));
    world.single(SceneDataUpdateLoadCmdC).updataPre(uname, pid);
    decoration.facilitiesLockSuccess(uname, pid, next);
    // Must run after the desk has been added, because the waiting student looks for the desk immediately.
    if (!level) seatStudents(world, uname);
    world.single(BehaviorUseTime).addFacility(row);
    updateRoomSums(world);
    result.info = { state: FacilitiesStateFlag.success, data: { uname, areaPrefix, level, pid } };
}

/** Lets the student who has waited for this desk follow the daily schedule. */
function seatStudents(world: World, desk: string) {
    const timeline = world.single(TimelineC);
    const schoolState = world.single(GlobalSchoolState).get() ?? '';
    const types = world.fetchData(Entity, NpcTypeC);
    const states = world.fetchData(Entity, BehaviorState);
    for (const [eid, data] of world.fetchData(Entity, NpcFreeDataC).iter()) {
        const [type, state] = [types.get(eid), states.get(eid)];
        if (data.getFreeData('classDesk') !== desk || !hasEnrolled(data) || !type || !state) continue;
        world.single(RecoveryPreModelCmdC).setClear(eid, 'eff_tishi');
        data.setSpecial('notDesk', false);
        data.setSpecial('onGuide', false);
        const next = changeNpcState(timeline, schoolState, type, state, data);
        data.setBehavior('checkAfter', next ?? (schoolState === 'night' ? null : 'go_classroom'));
        world.single(UnlockBreakC).notify(eid);
    }
}
