import { record, Str, U32 } from 'zu_utils/serialization/record';

export const loading_talk = record(
    'app_a/cfg/loading_talk/loading_talk.loading_talk',
    { db: 'memory', primary: 'id' },
    { id: U32, content: Str },
);
export type loading_talk = InstanceType<typeof loading_talk>;
