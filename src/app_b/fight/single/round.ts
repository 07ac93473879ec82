import { writeNotify } from 'zu_utils/util/ecs';

/** The current round, 0 before the first. */
export class GlobalRound {
    @writeNotify count = 0;
}

/** Whose turn it is, 0 between turns. */
export class RoundFighter {
    @writeNotify value = 0;
}

export class GlobalReady {
    /** The round that everybody is ready for. */
    @writeNotify round = 0;
    /** How long a round waits for those who aren't, in milliseconds of battle time. */
    timeout = 3_000_000;
    nextTime = this.timeout;
}

/** The frame after which the acting fighter may strike. */
export class SkillAfterDelay {
    @writeNotify value = 0;
}
