import { writeNotify } from 'zu_utils/util/ecs';

/** `runing` is true from the loading of a command log until the first frame after its replay. */
export class RestoreSingle {
    @writeNotify runing = false;
}
