import {
    ActionBuffType,
    type Buff,
    BuffActionType,
    BuffAttrKey,
    BuffFireType,
    type BuffGroupC,
    ENDS_WITH_STEP,
} from 'app_b/fight/component/buff';
import { type Effect, type Ext, ruleOf } from 'app_b/fight/single/base_s';
import { logInfo, logProblem } from './fight_log';

/** Returns a function that runs the effect of a buff for a phase. */
const runner = (phase: keyof typeof BuffActionType) => (ext: Ext, holder: number, buff: Buff) => {
    const name = buff.get(`${phase}EffectFunc`);
    if (!name) return;
    const effect = ruleOf<Effect>(ext, name);
    if (!effect) return logProblem('warn', `buff ${buff.id}: there is no effect "${name}"`);
    effect(
        buff,
        holder,
        buff.get(`${phase}EffectType`) ?? '',
        buff.get(`${phase}EffectArgs`) ?? 0,
        BuffActionType[phase],
    );
};

export const buffUpExec = runner('up');
export const buffFireExec = runner('fire');
export const buffDownExec = runner('down');
export const buffCloseExec = runner('close');

/** Adds buffs to their holder. */
export function buffUp(ext: Ext, holder: number, buffs: Buff[], group: BuffGroupC) {
    for (const buff of buffs) {
        buffUpExec(ext, holder, buff);
        const fireType = buff.get(BuffAttrKey.fireType);
        const cooldown = buff.get(BuffAttrKey.cooldown);
        const liveTime = buff.get(BuffAttrKey.liveTime);
        if (!fireType) {
            group.getInstant().push(buff);
        } else if (fireType === BuffFireType.round) {
            // Without a cooldown, the buff would be due again and again in the same turn.
            if (cooldown > 0) {
                buff.nextTime = ext.getRoundNextTime(holder, cooldown);
                group.addRoundBuff(buff);
            } else group.getInstant().push(buff);
        } else {
            if (liveTime > 0) buff.nextTime = ext.getRoundNextTime(holder, liveTime);
            if (liveTime === 0) {
                buff.nextTime = ENDS_WITH_STEP;
                group.getInstant().push(buff);
            }
            group.addBuff(buff, fireType, ext.isRound);
        }
    }
}

/** Triggers the buffs whose fire type is `step`, except those on cooldown. */
export function fireBuff(ext: Ext, holder: number, group: BuffGroupC, step: string) {
    for (const buff of [...(group.getBuffs(step) ?? [])]) {
        logInfo(buff);
        if (!ext.execCondition(holder, buff)) continue;
        if (ext.isRound) {
            if (ext.isRoundCooldown(holder, buff.cooldownTime)) continue;
            buff.cooldownTime = ext.getRoundNextTime(holder, buff.get(BuffAttrKey.cooldown) || 0);
        }
        trigger(ext, holder, buff, group);
        if (buff.isOver) group.delBuff(buff, step);
    }
}

function trigger(ext: Ext, holder: number, buff: Buff, group: BuffGroupC) {
    buff.times++;
    if (buff.isOver) {
        buffDownExec(ext, holder, buff);
        group.actionBuff = { action: ActionBuffType.down, buff };
    } else if (buff.times % (buff.get(BuffAttrKey.addup) || 1) === 0) buffFireExec(ext, holder, buff);
}

/** Fires or ends the buffs that are due in this round. Called at the start of the holder's turn. */
export function roundBuff(ext: Ext, holder: number, group: BuffGroupC) {
    const heap = group.getRoundHeap();
    for (let buff = heap.get(); buff && !ext.isRoundCooldown(holder, buff.nextTime); buff = heap.get()) {
        heap.pop();
        const fireType = buff.get(BuffAttrKey.fireType);
        if (fireType === BuffFireType.round) {
            trigger(ext, holder, buff, group);
            if (buff.isOver) continue;
            buff.nextTime = ext.getRoundNextTime(holder, buff.get(BuffAttrKey.cooldown));
            heap.insert(buff);
        } else if (group.delBuff(buff, fireType)) {
            buffClose(ext, holder, buff, group, ActionBuffType.timeout);
        }
    }
}

/** Ends the buffs that last for one cast. */
export function instantDown(ext: Ext, holder: number, group: BuffGroupC) {
    const buffs = group.getInstant();
    for (let buff = buffs.pop(); buff; buff = buffs.pop()) {
        if (buff.nextTime !== ENDS_WITH_STEP) buffDownExec(ext, holder, buff);
        else if (group.delBuff(buff, buff.get(BuffAttrKey.fireType))) {
            buffClose(ext, holder, buff, group, ActionBuffType.timeout);
        }
    }
}

export function buffClose(ext: Ext, holder: number, buff: Buff, group: BuffGroupC, action: ActionBuffType) {
    buffCloseExec(ext, holder, buff);
    group.actionBuff = { action, buff };
}

/** Removes buffs for which `keep` returns false. Those that are only in `group.instant` stay until the cast ends. */
export function clearBuff(ext: Ext, holder: number, group: BuffGroupC, keep: (buff: Buff) => boolean) {
    const removed = new Set<Buff>();
    for (const heap of [group.heap, group.roundHeap]) {
        heap?.filter((buff) => {
            if (!keep(buff)) removed.add(buff);
            return !removed.has(buff);
        });
    }
    for (const buffs of group.map.values()) for (const buff of buffs) if (!keep(buff)) removed.add(buff);
    for (const buff of removed) {
        group.delBuff(buff, buff.get(BuffAttrKey.fireType));
        buffClose(ext, holder, buff, group, ActionBuffType.clear);
    }
}
