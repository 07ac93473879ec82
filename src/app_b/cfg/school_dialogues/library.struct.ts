import { line } from 'app_b/cfg/school_dialogues/line';
import { record } from 'zu_utils/serialization/record';

export const Library = record('app_b/cfg/school_dialogues/library.Library', { db: 'memory', primary: 'tid' }, line);
export type Library = InstanceType<typeof Library>;
