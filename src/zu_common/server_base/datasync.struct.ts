import { record, Str } from 'zu_utils/serialization/record';

/** Identifies a row of a database. */
export const Record = record('zu_common/server_base/datasync.Record', {}, { ware: Str, tab: Str, key: Str });
export type Record = InstanceType<typeof Record>;
