/*
 * Exports one formula under two names, so both give equal results.
 */
import { damage_hit } from 'zu_common/fight/xls/skill/fightFormula.struct';

export { damage_hit, damage_hit as damage_normal };
