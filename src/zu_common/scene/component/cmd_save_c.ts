import { writeNotify } from 'zu_utils/util/ecs';

/** True from the moment a command log is handed in until the frame after its last entry. */
export class RestoreSingle {
    @writeNotify runing = false;
}
