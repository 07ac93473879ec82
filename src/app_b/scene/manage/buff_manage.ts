import { NpcType } from 'app_b/constant/npc_con';
import { BehaviorState, NpcEventC, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { NpcPatrolNum } from 'app_b/scene/component/npc_c';
import { schoolDice } from 'app_b/utils/dice_tool';
import { Entity, type World } from 'zu_utils/util/ecs';
import { getRewardNum } from './dialog_box_manage';
import { MUSICPATH, MusicManage } from './music_manage';

type Operation = (world: World, probability: number | null, money: number | null, eid?: number | null) => void;

const succeeds = (probability: number | null) => schoolDice().life.nextFloat(0, 1) < (probability ?? 0);

const earn = (world: World, money: number | null) => world.single(CurrencyStoreC).changeMoney(money ?? 0);

/** Sets the character's state and interrupts its current node. */
function sendAtOnce(world: World, eid: number, state: string) {
    world.fetchData(Entity, BehaviorState).get(eid)?.set(state);
    world.fetchData(Entity, NpcEventC).get(eid)?.appear(null);
}

/** Effects of cards, by `eventName` in the table of buffs. */
export const BuffManage = {
    addMoney(world, probability, money) {
        if (succeeds(probability)) earn(world, money);
    },

    /**
     * Wakes at most one sleeping student in the classroom that the patrol visits. The bubble stays until the
     * principal's task ends, so that the player can still tap it for the reward.
     */
    awaken(world, probability) {
        const room = `school01$cla0${world.single(NpcPatrolNum).getPaNum() + 1}`;
        const freeData = world.fetchData(Entity, NpcFreeDataC);
        for (const [eid, state] of world.fetchData(Entity, BehaviorState).iter()) {
            if (state.get() !== 'doze_off' || freeData.get(eid)?.getFreeData('classRoom') !== room) continue;
            if (!succeeds(probability)) continue;
            world.single(RecoveryPreModelCmdC).setClear(eid, 'eff_shuijiao');
            sendAtOnce(world, eid, 'go_statrClass');
            MusicManage.playSound(MUSICPATH.SKILL);
            return;
        }
    },

    /** Sends the supervisor to the Thinking room, to let all students leave it. */
    notPenalty(world, probability) {
        if (!succeeds(probability)) return;
        for (const [eid, { ftype }] of world.fetchData(Entity, NpcTypeC).iter()) {
            if (ftype === NpcType.pol) sendAtOnce(world, eid, 'go_stop');
        }
    },

    observation() {},

    replyHealth() {},

    /** Pays the sponsor's gift once more. */
    doubleMoney(world, probability) {
        if (!succeeds(probability)) return;
        const gift = getRewardNum();
        if (typeof gift === 'number') earn(world, gift);
    },
} satisfies Record<string, Operation>;

export const findBuffEffect = (eventName: string) => (BuffManage as Record<string, Operation | undefined>)[eventName];
