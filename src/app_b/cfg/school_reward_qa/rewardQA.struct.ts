import { record, Str, U32 } from 'zu_utils/serialization/record';

/** `option1` is the right answer. */
export const RewardQA = record(
    'app_b/cfg/school_reward_qa/rewardQA.RewardQA',
    { db: 'memory', primary: 'taskID' },
    { taskID: U32, desc: Str, option1: Str, option2: Str },
);
export type RewardQA = InstanceType<typeof RewardQA>;
