/*
 * Defines a record, identified by `key`, that maps strings to U32 numbers and has a default.
 */
import { map, record, Str, U32 } from 'zu_utils/serialization/record';

export const ABTestDB = record(
    'zu_common/ab_test/server/ab_test_table.ABTestDB',
    { primary: 'key', db: 'logfile', dbMonitor: 'true' },
    { key: Str, value: map(Str, U32).default() },
);
export type ABTestDB = InstanceType<typeof ABTestDB>;
