import { RewardQA } from 'app_b/cfg/school_reward_qa/rewardQA.struct';
import { facts } from 'content/quiz/facts';
import { sums } from 'content/quiz/sums';
import { rows } from './rows';

/** Number of questions, with ids from 1. */
const questionCount = 799;

const questions = rows(
    RewardQA,
    [...facts, ...sums]
        .slice(0, questionCount)
        .map(([desc, option1, option2], i) => ({ taskID: i + 1, desc, option1, option2 })),
);

export const quizTables = [questions];
