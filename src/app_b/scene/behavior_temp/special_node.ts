import { PRE_POINT } from 'app_b/constant/lineup_con';
import {
    findPoint,
    getDirectionBt,
    getLineUpOnceNode,
    getMoveBt,
    getOverBt,
    getRandomGridBt,
    inState,
    special,
    wait,
} from './basis_tool';

/** Walks past the school gate to the other end of the pavement, where the parent is removed. */
const passBy = (state: string, scope: string) =>
    inState(state, getRandomGridBt(scope), getMoveBt(state), wait(500), getOverBt('go_leaveEndCheck'));

/** Behaviour of the supervisor, the director, the sponsor and parents. */
export const SpecialNpcCompleteNode = {
    /** Goes to the Thinking room and lets all students leave it. */
    stop: () =>
        inState(
            'go_stop',
            findPoint(PRE_POINT.EVENT_BLACK),
            getMoveBt('go_stop'),
            special('StopStuNode'),
            getOverBt('go_teaOff'),
        ),

    goTeachingoffice: () =>
        inState('go_teaOff', findPoint(PRE_POINT.EVENT_BLACK), getMoveBt('go_teaOff'), getOverBt(null)),

    office: () =>
        inState(
            'go_processing_jobs',
            findPoint(PRE_POINT.OFFICE_LINEUP_UNAME),
            getMoveBt('go_processing_jobs'),
            getLineUpOnceNode(null, null, 'off_desk_used', null, 'go_processing_jobs'),
        ),

    /** Goes from classroom to classroom. */
    patrol: () =>
        inState(
            'go_patrol',
            special('TestFindNodeByUnameNode'),
            getMoveBt('go_patrol'),
            getDirectionBt(),
            wait(3000),
            special('BreakSleepState'),
            getOverBt('go_patrol'),
        ),

    intoSchool: () =>
        inState(
            'go_intoSchool',
            findPoint(PRE_POINT.EVENT_AD),
            getMoveBt('go_intoSchool'),
            special('RewardNpcArriveNode'),
            getOverBt(null),
        ),

    stuParentMoveLeft: () => passBy('go_left', 'leftPoint'),
    stuParentMoveRight: () => passBy('go_right', 'rightPoint'),
};
