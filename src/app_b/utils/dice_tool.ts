import { save_con } from 'app_a/cmd/data_con';
import { RandomC } from 'app_b/scene/component/school_c';

/** Returns the random generators of the open school. */
export function schoolDice(): RandomC {
    const world = save_con.world;
    if (!world) throw new Error('no school is open');
    return world.single(RandomC);
}

/** Picks a random element with the generator for the characters' behaviour. */
export const pickByLife = <T>(choices: readonly T[]): T => choices[schoolDice().life.nextInt(0, choices.length - 1)];
