/*
 * Defines a message record and a session record, whose options name the 'memory' database and
 * `session_id` as the primary key.
 */
import { record, Str, Usize } from 'zu_utils/serialization/record';

export const ClearSession = record(
    'zu_pt/net/mqtt_broker.ClearSession',
    { db: 'memory', primary: 'session_id' },
    { session_id: Str, overtime: Usize },
);
export type ClearSession = InstanceType<typeof ClearSession>;

export const SendMsg = record('zu_pt/net/mqtt_broker.SendMsg', {}, { cmd: Str, msg: Str });
export type SendMsg = InstanceType<typeof SendMsg>;
