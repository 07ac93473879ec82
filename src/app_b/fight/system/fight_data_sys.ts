import { CombatDataC, FighterDataC, HpC } from 'app_b/fight/component/fight_c';
import { logInfo } from 'app_b/fight/util/fight_log';
import { getInitMaxHp } from 'app_b/fight/xls/fight_base/fight_base.struct';
import { Entity, listenModify, type ModifyEvent, type Multi, read, write } from 'zu_utils/util/ecs';

/** Updates the maximum of hit points, which depends on the fighter's troops and defense. */
export class FightDataSys {
    @listenModify([Entity, CombatDataC])
    @read([Entity, CombatDataC], [Entity, FighterDataC])
    @write([Entity, HpC])
    combatDataUpdate(
        { id }: ModifyEvent,
        [combat, fighters]: [Multi<CombatDataC>, Multi<FighterDataC>],
        [hps]: [Multi<HpC>],
    ) {
        const data = combat.get(id);
        const hp = hps.get(id);
        if (!data || !hp) return;
        logInfo('更新血量', fighters.get(id)?.name, hp.max);
        hp.max = Math.max(getInitMaxHp(data.defense, data.troops), 0);
        logInfo('更新血量', fighters.get(id)?.name, hp.max);
    }
}
