/*
 * Builds two behaviour branches that both take a character to its own `hearth`: one idles there
 * for a short wait, the other does `chef_work`. Neither names a next state, as each ends with
 * `getOverBt(null)`.
 */
import {
    findOwn,
    getDirectionBt,
    getMoveBt,
    getNpcPlayAppointBt,
    getOverBt,
    inState,
    special,
    use,
    wait,
} from './basis_tool';

export const ChefCompleteNode = {
    goKitchen: () =>
        inState(
            'go_kitchen',
            findOwn('hearth'),
            getMoveBt('go_kitchen'),
            getDirectionBt(),
            getNpcPlayAppointBt('idle'),
            wait(500),
            getOverBt(null),
        ),

    cookDinner: () =>
        inState(
            'go_cook_dinner',
            findOwn('hearth'),
            getMoveBt(),
            special('ChefDormancyTypeNode', { state: 'cook' }),
            getDirectionBt(),
            use('chef_work'),
            getOverBt(null),
        ),
};
