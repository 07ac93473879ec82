import { record, Str, Usize } from 'zu_utils/serialization/record';

export const AccessTokenDb = record(
    'zu_common/send_message/server/wx_table.AccessTokenDb',
    { primary: 'key', db: 'memory', dbMonitor: 'true' },
    { key: Str, value: Str, time: Usize },
);
export type AccessTokenDb = InstanceType<typeof AccessTokenDb>;
