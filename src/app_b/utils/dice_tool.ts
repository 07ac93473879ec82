import { save_con } from 'app_a/cmd/data_con';
import { RandomC } from 'app_b/scene/component/school_c';

/** The dice of the school that is open. */
export function schoolDice(): RandomC {
    const world = save_con.world;
    if (!world) throw new Error('no school is open');
    return world.single(RandomC);
}

/** What comes by chance in a character's life: one of these. */
export const pickByLife = <T>(choices: readonly T[]): T => choices[schoolDice().life.nextInt(0, choices.length - 1)];
