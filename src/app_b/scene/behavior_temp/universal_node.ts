import { PRE_POINT } from 'app_b/constant/lineup_con';
import {
    findPoint,
    getMoveBt,
    getNpcSwitchHideBt,
    getOverBt,
    getOverBtBySchoolState,
    getRandomGridBt,
    inState,
    npc,
    stu,
    wait,
} from './basis_tool';

const STANDBY_MS = 3000;
/** Delay before a character leaves the bus. The last students still have enough time to learn in the first lesson. */
const BUS_EXIT_DELAY_MS = { min: 300, max: 14_000 };

/** Behaviours that several roles share. */
export const UniversalNode = {
    /** Walks behind the school bus, and hides the character there. */
    goHome: (afterAction: string | null = null) =>
        inState(
            'go_schoolgate',
            getRandomGridBt('nightStops'),
            getMoveBt('go_schoolgate'),
            wait(200),
            getNpcSwitchHideBt(false),
            npc('StateTakenUpNode'),
            getOverBt(afterAction),
        ),

    enterSchool: (afterAction: string) =>
        inState(
            'go_school',
            npc('StateTakenUpNode'),
            getNpcSwitchHideBt(true),
            findPoint(PRE_POINT.SHCOOL_ENTER),
            npc('DormancyNode', BUS_EXIT_DELAY_MS),
            getMoveBt('go_school'),
            getOverBt(afterAction),
        ),

    /**
     * Waits, then takes up the state stored as `afterDormancy`. If there is none, takes up the one for the school's
     * current state, but only once per school state.
     */
    standby: (duration = STANDBY_MS) => inState(null, wait(duration), getOverBt(null, true), getOverBtBySchoolState()),

    /** Removes a character that has left the school, unless it is an enrolled student. */
    leaveEndCheck: () => inState('go_leaveEndCheck', stu('LeaveEndCheckEndNode'), wait(200), stu('DestoryOneself')),
};
