import { getMap, type Rows } from 'app_a/util/cfg_map';
import { TaskCfg } from 'app_c/cfg/task/task.struct';

let tasks: Rows<TaskCfg> | undefined;

/** All tasks by their ids. */
export function getTaskCfg() {
    if (!tasks?.size) tasks = getMap(TaskCfg);
    return tasks;
}
