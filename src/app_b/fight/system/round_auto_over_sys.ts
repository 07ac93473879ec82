import { FighterActionC } from 'app_b/fight/component/fight_c';
import { RoundStateC } from 'app_b/fight/component/round';
import { ActionState } from 'app_b/fight/component/skill_con';
import { Ext, ExtAction } from 'app_b/fight/single/base_s';
import { RoundFighter, SkillAfterDelay } from 'app_b/fight/single/round';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

/** Ends each turn with the normal attack. */
export class RoundAutoOverSys {
    private fighter = 0;

    /** @param roundDelay number of frames between the one in which a turn starts and that of its attack */
    constructor(private readonly roundDelay = 4) {}

    @listenModify([Entity, RoundStateC])
    @read(FrameTime, [Entity, RoundStateC])
    @write(SkillAfterDelay, [Entity, FighterActionC])
    roundStart(
        { id }: ModifyEvent,
        [{ data: frame }, states]: [Single<FrameTime>, Multi<RoundStateC>],
        [{ data: delay }, actions]: [Single<SkillAfterDelay>, Multi<FighterActionC>],
    ) {
        if (states.get(id)?.value !== 1) return;
        this.fighter = id;
        const action = actions.get(id);
        if (action) action.value = ActionState.select_before;
        delay.value = frame.count + this.roundDelay;
    }

    @read(FrameTime, SkillAfterDelay, Ext, ExtAction)
    @write(RoundFighter, [Entity, RoundStateC])
    run(
        [{ data: frame }, { data: delay }, { data: ext }, { data: action }]: [
            Single<FrameTime>,
            Single<SkillAfterDelay>,
            Single<Ext>,
            Single<ExtAction>,
        ],
        [{ data: acting }, states]: [Single<RoundFighter>, Multi<RoundStateC>],
    ) {
        const { fighter } = this;
        if (fighter === 0 || frame.count <= delay.value) return;
        // Copies the list: an attack may add targets, and attacks on these would add more, endlessly.
        for (const target of [...ext.findEnemyId(fighter)]) {
            // Poison may have killed the fighter in its own turn.
            if (ext.isAlive(fighter) && ext.isAlive(target)) action.damage(fighter, target);
        }
        acting.value = 0;
        this.fighter = 0;
        const state = states.get(fighter);
        if (state) state.value = 0;
    }
}
