import { record, Str, U32 } from 'zu_utils/serialization/record';

/** Rooms on the statistics screen. `attribute` is the attribute of their facilities that is added up there. */
export const StatisticsCfg = record(
    'app_c/cfg/statistics/statistics.StatisticsCfg',
    { db: 'memory', primary: 'id' },
    { id: U32, name: Str, imgurl: Str, time: Str, uname: Str, attribute: Str, attIconName: Str },
);
export type StatisticsCfg = InstanceType<typeof StatisticsCfg>;
