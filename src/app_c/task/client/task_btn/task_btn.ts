import { save_con } from 'app_a/cmd/data_con';
import { closeTaskWordAnim } from 'app_a/util/animation';
import { playOn } from 'app_a/util/play';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import {
    ActionStoreC,
    DecorationStoreC,
    FlyersC,
    NewBieStepStorC,
    TaskStoreC,
} from 'app_b/ecs/component/school_store_c';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { findScreen } from 'app_b/widget/utils/open_screen';
import type { TaskCfg } from 'app_c/cfg/task/task.struct';
import { getTaskCfg } from 'app_c/task/client/task_data';
import { countProgress } from 'app_c/task/tool/task_tool';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { Forelet } from 'zu_gui/widget/forelet';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    cfg?: TaskCfg;
    name: string;
    /** Whether the button shines, as it does for the first tasks. */
    isGuide: boolean;
    totalNum: number;
    nowNum: number;
    /** Whether the name scrolls, since it has more than `MAX_NAME_LENGTH` characters. */
    isRoll: boolean;
}

const GUIDED_TASKS = 15;
/** Returns the position of a task, counted from 1. From the ninth on, ids are 100 higher, except in old saves. */
const placeOf = (id: number) => id % 100;
const MAX_NAME_LENGTH = 5;
/** Animation with which a new task appears. */
const unfold = {
    name: 'unfoldAnim',
    duration: 400,
    steps: { transform: [0, 'scaleX(0)', 0.7, 'scaleX(1.05)', 1, 'scaleX(1)'] },
};

export const taskBtnForelet = new Forelet();

const stores = () => {
    return {
        task: save_con.world.single(TaskStoreC),
        decoration: save_con.world.single(DecorationStoreC).info,
        npc: save_con.world.single(NpcStoreC),
        action: save_con.world.single(ActionStoreC),
        newbie: save_con.world.single(NewBieStepStorC),
        classBind: save_con.world.single(ClassroomBindStoreC),
        flyers: save_con.world.single(FlyersC),
    };
};

/** Shows the current task and its progress. */
export class TaskBtn extends Widget<Props, ReturnType<typeof stores>> {
    get ratio() {
        const { nowNum, totalNum } = this.props;
        return totalNum > 0 ? Math.min(1, Math.max(0, nowNum / totalNum)) : 0;
    }

    override create() {
        super.create();
        followSchool(this, waitWidgetName.task_btn, taskBtnForelet);
        this.state = stores();
        this.read();
    }

    taskUpdate() {
        const { cfg } = this.props;
        if (!this.read()) return;
        this.paint();
        if (cfg !== this.props.cfg) playOn(this, 'progress', unfold);
    }

    /** Folds away the plate with the task's name and progress. */
    closeProgress(done?: () => void) {
        const plate = findNodeByAttr(this.tree, 'id', 'progress');
        if (plate) closeTaskWordAnim(plate, done);
        else done?.();
    }

    /** Reads the task and its progress. Returns whether anything has changed. */
    private read(): boolean {
        const { task, newbie, decoration, npc, classBind, flyers } = this.state;
        const id = task.getCurrentTask();
        const cfg = getTaskCfg()?.get(id);
        if (!cfg) {
            this.props = { ...nothing, ...this.props };
            if (id === 0) findScreen<{ closeTask(): void }>('app_c-main-client-main')?.closeTask();
            return false;
        }
        const name = cfg.name || '当前所有任务都已完成';
        const [nowNum, totalNum] = countProgress(cfg, { decoration, people: npc.npcNum, posts: classBind, flyers });
        const isGuide = !newbie.isNewbie && placeOf(id) <= GUIDED_TASKS;
        const old = this.props;
        this.props = { cfg, name, isGuide, nowNum, totalNum, isRoll: name.length > MAX_NAME_LENGTH };
        return Object.entries(this.props).some(([key, value]) => old[key as keyof Props] !== value);
    }
}

const nothing: Props = { name: '', isGuide: false, totalNum: 0, nowNum: 0, isRoll: false };
