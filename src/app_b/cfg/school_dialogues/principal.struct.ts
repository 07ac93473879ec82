import { line } from 'app_b/cfg/school_dialogues/line';
import { record } from 'zu_utils/serialization/record';

export const Principal = record(
    'app_b/cfg/school_dialogues/principal.Principal',
    { db: 'memory', primary: 'tid' },
    line,
);
export type Principal = InstanceType<typeof Principal>;
