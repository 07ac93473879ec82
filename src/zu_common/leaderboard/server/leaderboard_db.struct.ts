/*
 * Declares the stored leaderboards and their entries. A board is one record that holds its entries
 * as an array, so it is read and written as a whole.
 */
import { arr, record, Str, U32, Usize } from 'zu_utils/serialization/record';

/**
 * Has to stand before `TopIndexDb`, which passes it to `arr` while the module loads.
 */
export const TopData = record('zu_common/leaderboard/server/leaderboard_db.TopData', {}, { uid: Str, num: Usize });
export type TopData = InstanceType<typeof TopData>;

export const TopIndexDb = record(
    'zu_common/leaderboard/server/leaderboard_db.TopIndexDb',
    { primary: 'rank_type', db: 'logfile', dbMonitor: 'true' },
    { rank_type: Str, rank: arr(TopData) },
);
export type TopIndexDb = InstanceType<typeof TopIndexDb>;

export const TopIntervalDb = record(
    'zu_common/leaderboard/server/leaderboard_db.TopIntervalDb',
    { primary: 'id', db: 'logfile', dbMonitor: 'true' },
    { id: U32, current: U32, rank_max: U32 },
);
export type TopIntervalDb = InstanceType<typeof TopIntervalDb>;
