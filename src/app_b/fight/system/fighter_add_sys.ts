import { BeDamageC, DamageC } from 'app_b/fight/component/damage';
import {
    CampC,
    CombatDataC,
    FighterActionC,
    FighterDataC,
    type FighterEntry,
    HpC,
    IndexC,
    TargetC,
} from 'app_b/fight/component/fight_c';
import { DelaySkillsC, Skill, SkillCmdC, SkillLibC } from 'app_b/fight/component/skill';
import { ActionState } from 'app_b/fight/component/skill_con';
import { FriendlyTroops, SkillLib } from 'app_b/fight/single/global';
import { logProblem } from 'app_b/fight/util/fight_log';
import { getInitMaxHp } from 'app_b/fight/xls/fight_base/fight_base.struct';
import { AddSys } from 'zu_common/scene/system/add_sys';
import { type Class, type Component, Entity, type World } from 'zu_utils/util/ecs';

/** Creates fighters from the entries that are written to `AddCmd`. */
export class FighterAddSys extends AddSys {
    override init_entity(world: World, fighter: number, entry: FighterEntry) {
        const put = <T extends Component>(component: T): T => {
            world.fetchData(Entity, component.constructor as Class<T>).insert(fighter, component);
            return component;
        };
        const { camp, name, defense, troops } = entry;
        const camps = world.single(FriendlyTroops);
        put(new CampC(camp));
        camps.setIdx(camp);
        put(new IndexC(camps.getIdx(camp)));
        put(new TargetC());
        put(new FighterDataC(name));
        if (defense && troops) put(new HpC(getInitMaxHp(defense, troops)));
        put(new CombatDataC(entry));
        const skills = put(new SkillLibC());
        put(new SkillCmdC());
        put(new DelaySkillsC());
        const rows = world.single(SkillLib).map;
        for (const id of entry.skills ?? []) {
            const row = rows.get(id);
            if (row) skills.add(new Skill(row));
            else logProblem('warn', `${name}: there is no skill ${id}`);
        }
        put(new DamageC());
        put(new BeDamageC());
        put(new FighterActionC()).value = ActionState.fight_creat;
    }
}
