import { json, record, Str, U32 } from 'zu_utils/serialization/record';

/** Models and behaviour tree of a character type. */
export const npc_preformed_basis = record(
    'app_b/cfg/npc_preformed_cfg/npc_preformed.npc_preformed_basis',
    { db: 'memory', primary: 'id' },
    { id: U32, npcType: U32, pidList: json<string[]>(), beheaviorName: Str },
);
export type npc_preformed_basis = InstanceType<typeof npc_preformed_basis>;
