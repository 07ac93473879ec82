import type { BuffModel } from 'app_b/fight/xls/buff/buff.struct';
import type { SkillModel } from 'app_b/fight/xls/skill/skill.struct';

export class SkillLib {
    map: ReadonlyMap<number, SkillModel> = new Map();
}

export class BuffLib {
    map: ReadonlyMap<number, BuffModel> = new Map();
}

/** Number of fighters that each camp has had so far. */
export class FriendlyTroops {
    map = new Map<number, number>();

    setIdx(camp: number) {
        this.map.set(camp, this.getIdx(camp) + 1);
    }

    getIdx(camp: number) {
        return this.map.get(camp) ?? 0;
    }
}
