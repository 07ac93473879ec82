import { Bool, json, record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

/**
 * Animations of a node, the default one first. `palyInfo` maps a school state (`k`) to the index of the animation that
 * begins then (`v`).
 */
export const preformed_animation_cfg = record(
    'app_b/cfg/preformed_animation_effect/animation_effect.preformed_animation_cfg',
    notes,
    { id: U32, preName: Str, animaList: json<string[]>(), palyInfo: json<{ k: string; v: number }[]>() },
);
export type preformed_animation_cfg = InstanceType<typeof preformed_animation_cfg>;

export const npc_effect_cfg = record('app_b/cfg/preformed_animation_effect/animation_effect.npc_effect_cfg', notes, {
    id: U32,
    effName: Str,
    npcType: U32,
    autoRecovery: Bool,
});
export type npc_effect_cfg = InstanceType<typeof npc_effect_cfg>;

export const npc_animation_cfg = record(
    'app_b/cfg/preformed_animation_effect/animation_effect.npc_animation_cfg',
    notes,
    { id: U32, animaName: Str, isLoop: Bool, nextAnimaName: Str },
);
export type npc_animation_cfg = InstanceType<typeof npc_animation_cfg>;

/** School states that may start animations of nodes, such as the opening of doors. */
export function getNeedAnimationSchoolState(): string[] {
    return ['afternoon', 'leave_school', 'enter_school', 'night'];
}

/** Names of the school gate and of the first door of each classroom. */
export function doorAniamPreNameList(): string[] {
    return [
        'school01$gua01$gua01_door',
        'school01$cla01$cla01_door01',
        'school01$cla02$cla01_door01',
        'school01$cla03$cla01_door01',
        'school01$cla04$cla04_door01',
        'school01$cla05$cla04_door01',
        'school01$cla06$cla04_door01',
    ];
}

/** The facility stored in a character's free data under `k` shows its effect during the activity `v`. */
export function getNpcControlEffectUnameKey(): { k: string; npcType: number; v: string }[] {
    return [
        { k: 'blackboard', npcType: 3, v: 'tea_work' },
        { k: 'tv', npcType: 3, v: 'tea_work' },
        { k: 'computer', npcType: 6, v: 'fin_work' },
    ];
}

/** Effects that are attached to the character's model instead of its node. */
export function getStuSpecialList(): string[] {
    return ['eff_food', 'eff_book01', 'eff_book02'];
}
