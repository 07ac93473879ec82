/*
 * Builds the branches for office work and lessons. `office` and `officeRandom` form a loop through
 * `sitDown`: without a free desk, `go_office_random` follows, which walks about and asks again.
 * `haveClass` leads to `start_work`, the state of `teaWork`.
 */
import { PRE_POINT } from 'app_b/constant/lineup_con';
import {
    findOwn,
    findPoint,
    getDirectionBt,
    getLineUpOnceNode,
    getMoveBt,
    getOverBt,
    getRandomGridBt,
    getTriggerBt,
    inState,
    tea,
    use,
    wait,
} from './basis_tool';

/**
 * Both callers pass `go_processing_jobs` as `asked`, so a request from `officeRandom` is also made
 * under the office state, not under its own.
 */
const sitDown = (asked: string) => getLineUpOnceNode('go_office_random', null, 'off_desk_used', null, asked);

export const TeacherCompleteNode = {
    office: () =>
        inState(
            'go_processing_jobs',
            findPoint(PRE_POINT.OFFICE_LINEUP_UNAME),
            getMoveBt('go_processing_jobs'),
            sitDown('go_processing_jobs'),
        ),

    /** While all desks are taken, walks about and requests one again. */
    officeRandom: () =>
        inState(
            'go_office_random',
            getRandomGridBt('teacherRandomMoveGrid'),
            getMoveBt(),
            wait(2000),
            getOverBt('go_processing_jobs', true),
            getTriggerBt(PRE_POINT.OFFICE_LINEUP_UNAME),
            sitDown('go_processing_jobs'),
        ),

    haveClass: () =>
        inState(
            'go_haveClass',
            tea('TeacherPlatformCheck', { wiatDataKey: 'platform' }),
            findOwn('platform'),
            getMoveBt('go_haveClass'),
            getDirectionBt(),
            wait(1000),
            getOverBt('start_work'),
        ),

    teaWork: () => inState('start_work', tea('TeacherDirectionNode'), use('tea_work'), getOverBt(null)),
};
