import { line } from 'app_b/cfg/school_dialogues/line';
import { record } from 'zu_utils/serialization/record';

export const Dialogues = record(
    'app_b/cfg/school_dialogues/dialogues.Dialogues',
    { db: 'memory', primary: 'tid' },
    line,
);
export type Dialogues = InstanceType<typeof Dialogues>;
