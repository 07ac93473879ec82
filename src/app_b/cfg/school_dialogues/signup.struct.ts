import { line } from 'app_b/cfg/school_dialogues/line';
import { record } from 'zu_utils/serialization/record';

export const Signup = record('app_b/cfg/school_dialogues/signup.Signup', { db: 'memory', primary: 'tid' }, line);
export type Signup = InstanceType<typeof Signup>;
