import { record, Str, U32 } from 'zu_utils/serialization/record';

/** A school reaches a level once it exceeds `bulidCompletion` (percent) and `achievement`. */
export const school_levelCfg = record(
    'app_b/cfg/school_level/level.school_levelCfg',
    { db: 'memory', primary: 'id' },
    { id: U32, des: Str, nickname: Str, bulidCompletion: U32, achievement: U32 },
);
export type school_levelCfg = InstanceType<typeof school_levelCfg>;

/** Number of rooms and facility levels that can be added to a new school. */
export const TOTAL_COM_NUM = 495;
