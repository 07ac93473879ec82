import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import { find_model } from 'app_b/cfg/findItem/find_item.struct';
import { guide_unlock_behavior, rest_unlock } from 'app_b/cfg/guide_unlock/guide_unlock.struct';
import { interactive_event_after } from 'app_b/cfg/interactive_event_cfg/interactive_event_cfg.struct';
import { effect_model_lib } from 'app_b/cfg/particle_effect_pool/particle_effect_model.struct';
import { npc_animation_cfg, npc_effect_cfg } from 'app_b/cfg/preformed_animation_effect/animation_effect.struct';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { atlasIcons } from 'content/icons';
import type { Check } from './school';

const effects = new Set<string>(Object.values(EFFECT_MODELNAME));

export const effectsExist: Check = function* (school) {
    const pools = new Set(school.rowsOf(effect_model_lib).map(({ modelName }) => modelName));
    for (const name of effects)
        if (!pools.has(name)) yield `effect_model_lib: the effect "${name}" has no row, so it has no pool`;
    for (const name of pools) if (!effects.has(name)) yield `effect_model_lib: there is no effect "${name}"`;

    const onPeople = new Set(school.rowsOf(npc_effect_cfg).map(({ effName }) => effName));
    for (const name of onPeople) if (!effects.has(name)) yield `npc_effect_cfg: there is no effect "${name}"`;
    for (const { id, cfgState, effectName } of school.rowsOf(behavior_duration)) {
        for (const name of effectName) {
            if (!onPeople.has(name))
                yield `behavior_duration ${id} (${cfgState}): npc_effect_cfg has no row for "${name}"`;
        }
    }
    const student = school.prefab('p_mod_student01')?.map((row) => row[3]) ?? [];
    for (const { id, afterModel } of school.rowsOf(interactive_event_after)) {
        if (!student.includes(afterModel))
            yield `interactive_event_after ${id}: students have no node "${afterModel}" to attach it to`;
    }
    for (const { id, modelName } of school.rowsOf(find_model)) {
        if (!effects.has(modelName)) yield `find_model ${id}: there is no effect "${modelName}"`;
    }
    for (const [root, ...nodes] of school.sources.prefabs) {
        for (const [, , , name, , , , , , keys] of nodes) {
            if (keys.includes('effects') && !effects.has(name)) {
                yield `Prefab "${root![2]}": the node "${name}" shows an effect, so it must have the name of an effect`;
            }
        }
    }
};

export const animationsExist: Check = function* (school) {
    const animations = new Map(school.rowsOf(npc_animation_cfg).map((row) => [row.animaName, row.nextAnimaName]));
    for (const { id, cfgState, animaName } of school.rowsOf(behavior_duration)) {
        if (animaName && !animations.has(animaName)) {
            yield `behavior_duration ${id} (${cfgState}): npc_animation_cfg has no animation "${animaName}"`;
        }
    }
    for (const [name, next] of animations) {
        if (!next) continue;
        if (!animations.has(next)) yield `npc_animation_cfg: "${name}" is followed by "${next}", which has no row`;
        if (animations.get(next))
            yield `npc_animation_cfg: "${next}" after "${name}" must loop until the next animation`;
    }
};

export const iconsExist: Check = function* (school) {
    const icons = new Set<string>(atlasIcons);
    const shown = [
        ...school.rowsOf(guide_unlock_behavior).map(({ id, images }) => [`guide_unlock_behavior ${id}`, images]),
        ...school.rowsOf(rest_unlock).map(({ id, images }) => [`rest_unlock ${id}`, images]),
        ...school.rowsOf(find_model).map(({ id, interact }) => [`find_model ${id}`, interact]),
    ];
    for (const [where, name] of shown) {
        if (name && !icons.has(name))
            yield `${where}: the icon atlas has no "${name}"; it has ${atlasIcons.join(', ')}`;
    }
};
