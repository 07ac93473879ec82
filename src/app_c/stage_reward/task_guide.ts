import { save_con } from 'app_a/cmd/data_con';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { removeRoomGuide } from 'app_b/utils/school_scene_show_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { closeQues, startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';

const TALKS = 2;
const READ = 100;
const ENJOY = 5000;

const Step = { offered: 1, asked: 2, found: 4 } as const;

const guide = () => save_con.world.single(NewBieStepStorC);
const isAt = (step: number) => guide().poupedQues === step;
const say = (group: number) => startDialog(group, TALKS);

function goOn() {
    guide().poupedQues++;
    guide().step++;
}

/** Leads through the principal's first task: something is lost, and the player finds it. */
export const taskGuide = {
    /** The player reads what is lost. */
    begin() {
        if (!isAt(Step.offered)) return;
        pauseFrameTime(false);
        goOn();
        setTimeout(say, READ, TidGroup.ProblemDesc);
    },

    isReading: () => isAt(Step.asked),

    /** The player goes and looks for it. */
    search() {
        if (!isAt(Step.asked)) return;
        goOn();
        closeQues();
        say(TidGroup.FoundObj);
    },

    /** Whether the guide points at the reward. */
    praise() {
        const isFound = isAt(Step.found);
        if (isFound) say(TidGroup.Thanks);
        return isFound;
    },

    /** The player has taken the reward. */
    end() {
        if (!isAt(Step.found)) return;
        removeRoomGuide();
        pauseFrameTime(false);
        goOn();
        setTimeout(say, ENJOY, TidGroup.ThanksReward);
    },
};
