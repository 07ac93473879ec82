import { Bool, record, Str, U32 } from 'zu_utils/serialization/record';

/** Effect models that are pooled. Those with `isHide` are hidden while the students celebrate. */
export const effect_model_lib = record(
    'app_b/cfg/particle_effect_pool/particle_effect_model.effect_model_lib',
    { db: 'memory', primary: 'id' },
    { id: U32, modelName: Str, isHide: Bool },
);
export type effect_model_lib = InstanceType<typeof effect_model_lib>;
