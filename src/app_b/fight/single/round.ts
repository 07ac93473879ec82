import { writeNotify } from 'zu_utils/util/ecs';

/** Current round; 0 before the first. */
export class GlobalRound {
    @writeNotify count = 0;
}

/** Fighter whose turn it is; 0 between turns. */
export class RoundFighter {
    @writeNotify value = 0;
}

export class GlobalReady {
    /** Last round that was allowed to begin. */
    @writeNotify round = 0;
    /** Longest wait for those who aren't ready, in simulated milliseconds. */
    timeout = 3_000_000;
    nextTime = this.timeout;
}

/** Frame after which the acting fighter may attack. */
export class SkillAfterDelay {
    @writeNotify value = 0;
}
