import { record, U32 } from 'zu_utils/serialization/record';

/** Experience that a teacher of `level` needs for the next one; 0 means that the level is never left. */
export const teacherLevelCfg = record(
    'app_b/cfg/teacherLevelCfg/teacherLevelCfg.teacherLevelCfg',
    { db: 'memory', primary: 'level' },
    { level: U32, exp: U32 },
);
export type teacherLevelCfg = InstanceType<typeof teacherLevelCfg>;
