import { all, done, never } from '../silent';

/** Analytics. A browser sends nothing. */
export const Upload = {
    ...all(never, 'tapdb_user', 'tapdb_name', 'tapdb_level', 'tapdb_server', 'tapdb_charge', 'tapdb_event'),
    ...all(never, 'tapdb_clear_user', 'quicksdk', 'myUpload'),
    ...all(never, 'talkingData_user', 'talkingData_type', 'talkingData_name', 'talkingData_level'),
    ...all(never, 'talkingData_sex', 'talkingData_age', 'talkingData_server', 'talkingData_on_charge_request'),
    ...all(never, 'talkingData_on_charge_success', 'talkingData_on_reward', 'talkingData_on_purchase'),
    ...all(never, 'talkingData_on_use', 'talkingData_on_begin', 'talkingData_on_completed', 'talkingData_on_failed'),
    yc: done,
};
