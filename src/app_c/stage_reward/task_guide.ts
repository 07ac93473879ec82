import { save_con } from 'app_a/cmd/data_con';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { removeRoomGuide } from 'app_b/utils/school_scene_show_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { closeQues, startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';

const TALKS = 2;
const READ_DELAY_MS = 100;
const THANKS_DELAY_MS = 5000;

const Step = { offered: 1, asked: 2, found: 4 } as const;

const guide = () => save_con.world.single(NewBieStepStorC);
const isAt = (step: number) => guide().poupedQues === step;
const say = (group: number) => startDialog(group, TALKS);

function advance() {
    guide().poupedQues++;
    guide().step++;
}

/** Guide to the principal's first task: something is lost, and the player finds it. */
export const taskGuide = {
    /** Called when the player is shown what is lost. */
    begin() {
        if (!isAt(Step.offered)) return;
        pauseFrameTime(false);
        advance();
        setTimeout(say, READ_DELAY_MS, TidGroup.ProblemDesc);
    },

    isReading: () => isAt(Step.asked),

    /** Continues the guide when the player starts to look for the lost item. */
    search() {
        if (!isAt(Step.asked)) return;
        advance();
        closeQues();
        say(TidGroup.FoundObj);
    },

    /** Called when the result is shown. Returns whether the guide points at the button that takes the reward. */
    praise() {
        const isFound = isAt(Step.found);
        if (isFound) say(TidGroup.Thanks);
        return isFound;
    },

    /** Called when the reward is paid. */
    end() {
        if (!isAt(Step.found)) return;
        removeRoomGuide();
        pauseFrameTime(false);
        advance();
        setTimeout(say, THANKS_DELAY_MS, TidGroup.ThanksReward);
    },
};
