/*
 * Builds the behaviour branches of students, from enrolment and lessons to meals, breaks and
 * events. Each branch is tied to a state name, and branches are linked by these names alone: one
 * ends by naming a state, and the branch that checks for this state carries on. A meal, for
 * example, runs from `go_diningroom_lineup` to `go_diningroom_eat` and then splits into an `_ok`
 * and an `_err` state. Methods with a parameter such as `after` leave the next state to their
 * caller.
 */
import { PRE_POINT } from 'app_b/constant/lineup_con';
import type { BehaviorNodeCfg } from 'zu_common/scene/component/behavior';
import {
    findOwn,
    findPoint,
    getCheckBt,
    getDirectionBt,
    getInspectBt,
    getLineUpLoopNode,
    getLineUpOnceNode,
    getMoveBt,
    getNpcSwitchHideBt,
    getOverBt,
    getRandomGridBt,
    getTriggerBt,
    inState,
    npc,
    stu,
    toUse,
    use,
    wait,
} from './basis_tool';

/**
 * Checks whether a room or facility is built. `uname` is its name or, if `source` is "data", the key of the name in the
 * student's free data.
 */
const inspect = (uname: string, current: string, source: string | null = null) =>
    getInspectBt(uname, current, source, 'go_check_error');

/** Goes to a queue and uses the facility that it assigns. Returns to the classroom if none is free. */
const visit = (state: string, line: string, used: string, afterUse = 'go_classroom') => [
    findOwn(line),
    getMoveBt(state),
    getLineUpOnceNode('go_classroom', null, used, afterUse, state),
];

/** Longer than any lesson, in simulated milliseconds. */
const UNTIL_THE_BELL_MS = 60_000;

/**
 * The nodes in `after` come once the `class_sit` sleep is over, so they decide how the student
 * leaves the desk.
 */
const sitAtDesk = (state: string, ...after: BehaviorNodeCfg[]) =>
    inState(
        state,
        findOwn('classDesk'),
        getMoveBt(state),
        wait(500, true),
        getDirectionBt(),
        stu('StudentSleepNode', { used: 'class_sit', animationKey: 'sit' }),
        ...after,
    );

/** Event in which the student waits for a tap. The system that started it sets the student's next state. */
const event = (state: string, animationKey: string) =>
    inState(
        state,
        stu('SetUpStuInteractiveWaitTypeNode', { state }),
        stu('StudentSleepNode', { used: state, animationKey }),
        stu('StuEventAutoEndNode'),
    );

/**
 * No node here picks a destination, so the target of the walk must be set before the student takes
 * up this state. The branch names no next state either.
 */
const waitForPartner = (state: string) =>
    inState(
        state,
        getMoveBt(state),
        stu('StuWaitEventStartNode', { eventName: state }),
        stu('StudentSleepNode', { used: 'event_wait' }),
    );

/** How often a student may wait for a free seat, counted over all meals since its behaviour tree started. */
const SEAT_TRIES = 3;

export const StudentCompleteNode = {
    // ---- to school

    enrolment: () =>
        inState(
            'go_enrolment',
            stu('CheckEnrolmentBefore'),
            findPoint(PRE_POINT.FIN01_LINEUP_UANME),
            npc('MoveToLineNode', { state: 'go_paycost_lineup', asked: 'go_enrolment' }),
            getLineUpLoopNode('go_enrolmentEnd', 'paycost_used', 'go_enrolment'),
        ),

    // Follows `enrolment`, which hands this state to its queue node. The walk to the exit comes
    // before `DestoryOneself`, so that the student disappears there and not in the queue.
    enrolmentEndCheck: () =>
        inState(
            'go_enrolmentEnd',
            stu('CheckEnrolmentEnd'),
            findPoint(PRE_POINT.SHCOOL_LEAVE),
            getMoveBt('go_schoolgate'),
            wait(200),
            stu('DestoryOneself'),
        ),

    // ---- in class

    /** The bell for a lesson interrupts the walk: the student then goes to the lesson immediately. */
    goClass: () =>
        inState(
            'go_classroom',
            findOwn('classDesk'),
            getMoveBt(),
            inspect('classDesk', 'go_classroom', 'data'),
            getDirectionBt(),
            wait(500),
            stu('AppointStuActionNode', { animationKey: 'sit' }),
            getOverBt(null),
        ),

    /** Students who were early have finished `class_sit` before the lesson ends, and keep their seat until the bell. */
    startClass: () => sitAtDesk('go_statrClass', wait(UNTIL_THE_BELL_MS, true), getOverBt(null)),
    // Unlike `startClass`, this doesn't hold the seat until a bell: the end of `class_sit` leads
    // straight to `go_schoolgate`, the state of `UniversalNode.goHome`.
    eveningStudy: () => sitAtDesk('go_eveningStudy', getOverBt('go_schoolgate')),

    stopClass: () =>
        inState(
            'go_stopClass',
            findOwn('classRoomDoor'),
            getMoveBt('go_stopClass'),
            wait(500),
            npc('StopClassNode'),
            getOverBt(null),
        ),

    // Written out instead of using `inState`, because the state check must guard a choice between
    // two sequences. The student either runs `RestGuide` on the spot or walks to a random place,
    // and both end with a wait of 5000 ms.
    rest: (): BehaviorNodeCfg => ({
        class: 'RandOneNode',
        preCondition: getCheckBt('go_rest'),
        children: [
            { class: 'AndNode', children: [stu('RestGuide'), wait(5000)] },
            {
                class: 'AndNode',
                children: [getRandomGridBt(null, 'data', 'classRandom', 'go_rest'), getMoveBt('go_rest'), wait(5000)],
            },
        ],
    }),

    // ---- meals

    getMeal: () =>
        inState(
            'go_diningroom_lineup',
            inspect('school01$can01', 'go_diningroom_lineup'),
            findPoint(PRE_POINT.CAN01_LINEUP_UNAME),
            npc('MoveToLineNode', { state: 'go_diningroom_lineup', asked: 'go_diningroom_lineup' }),
            getLineUpLoopNode('go_diningroom_eat', 'diningroom_used', 'go_diningroom_lineup'),
        ),

    // There is no walk here: the seat is requested from where the student stands. A free seat
    // leads to `go_diningroom_eat_ok`, otherwise `go_diningroom_eat_err` follows, which may come
    // back here.
    eat: () =>
        inState(
            'go_diningroom_eat',
            getTriggerBt(PRE_POINT.CAN01_LINEUP_BYUSED_UNAME),
            getLineUpOnceNode('go_diningroom_eat_err', 'go_diningroom_eat_ok', null, null, 'go_diningroom_eat'),
        ),

    eatOk: (after: string) => inState('go_diningroom_eat_ok', ...toUse(after, 'eat_used', 'go_diningroom_eat_ok')),

    // The second child is the fallback once the count is used up. With `SEAT_TRIES` at 3, three
    // failures each lead to a walk, a wait of 3000 ms and a new request, and the fourth takes up
    // `after` without a meal. A student who waited twice at one meal has a single wait left for
    // the next.
    eatErr: (after: string): BehaviorNodeCfg => ({
        class: 'OrNode',
        preCondition: getCheckBt('go_diningroom_eat_err'),
        children: [
            {
                class: 'AndNode',
                preCondition: { class: 'CountNode', value: SEAT_TRIES },
                children: [
                    stu('SpecifiedLineupByusedRandomNode'),
                    getMoveBt('go_diningroom_eat_ok'),
                    wait(3000),
                    getOverBt('go_diningroom_eat', true),
                ],
            },
            getOverBt(after),
        ],
    }),

    // ---- breaks

    goShop: (after: string) =>
        inState(
            'go_shop',
            findPoint(PRE_POINT.CHECK_SHO),
            getMoveBt(),
            inspect('school01$sho01', 'go_shop'),
            findPoint(PRE_POINT.SHO01_ENTER),
            getMoveBt('go_shop'),
            getLineUpOnceNode(after, null, 'shop_used', after, 'go_shop'),
        ),

    // The inspection must stay ahead of `visit`; otherwise the student would set out for a
    // facility that may not be built.
    goDrink: () =>
        inState(
            'go_waterdis',
            inspect('waterdis', 'go_waterdis', 'data'),
            ...visit('go_waterdis', 'waterdisLine', 'water_used'),
        ),

    goLocker: () =>
        inState(
            'go_lockers',
            inspect('lockers', 'go_lockers', 'data'),
            ...visit('go_lockers', 'lockersLine', 'locker_used'),
        ),

    // Only a student who has used the toilet goes on to `go_washbasin`. If none is free, `visit`
    // sends the student to `go_classroom`, which skips the washing.
    goToilet: () => inState('go_toilet', ...visit('go_toilet', 'toiletLine', 'toilet_used', 'go_washbasin')),

    // Requests a basin without walking to a queue first. Both outcomes lead to `go_classroom`, so
    // a lack of free basins just skips the washing.
    goWashbasin: () =>
        inState(
            'go_washbasin',
            getTriggerBt(PRE_POINT.WASHBASIN_LINEUP),
            getLineUpOnceNode('go_classroom', null, 'wash_used', 'go_classroom', 'go_washbasin'),
        ),

    // `afterUse` follows a visit to the shelf, `leave` applies if none is free. The walk has two
    // legs because the book icon has to appear at `LIB01_SHOW`, before the student gets to
    // `LIB01_ENTER`.
    goLibrary: (afterUse: string, leave: string) =>
        inState(
            'go_library',
            inspect('school01$lib01', 'go_library'),
            stu('StudentBorrowBook'),
            findPoint(PRE_POINT.LIB01_SHOW),
            getMoveBt(),
            stu('ShowBorrowBookIcon'),
            findPoint(PRE_POINT.LIB01_ENTER),
            getMoveBt('go_library'),
            getLineUpOnceNode(leave, null, 'shujia_used', afterUse, 'go_library'),
        ),

    /** Requests playground equipment. The student needn't walk to a queue for it. */
    playground: () =>
        inState(
            'go_playground',
            getTriggerBt(PRE_POINT.PLAYGROUND_LINEUP_UNAME),
            getCheckBt('go_playground'),
            getOverBt('go_playground_random'),
        ),

    // Leads to `go_playground_random`, whose last step requests equipment again, so play with and
    // without equipment can alternate.
    horizontal: () => inState('go_playground_horizontal', ...toUse('go_playground_random', 'palyground_used')),

    // Names no next state. It ends with a new request to the playground queue, placed last so that
    // the student doesn't ask while still walking or playing.
    playgroundRandom: () =>
        inState(
            'go_playground_random',
            getRandomGridBt('playgroundGride'),
            getMoveBt('go_playground_random'),
            stu('StudentSleepNode', { used: 'play_football' }),
            getTriggerBt(PRE_POINT.PLAYGROUND_LINEUP_UNAME),
        ),

    /** Uses a computer. If none is free or built, plays on the playground instead. */
    goCybercafe: () =>
        inState(
            'go_cybercafe',
            getInspectBt('school01$gam01', '', null, 'go_playground_random'),
            findPoint(PRE_POINT.GAM01_ENTER),
            getMoveBt('go_cybercafe'),
            getLineUpOnceNode('go_playground_random', null, 'computer_used', null, 'go_cybercafe'),
        ),

    // ---- events

    dozeOff: () => event('doze_off', 'sleep'),
    couInjured: () => event('cou_injured', 'hurt'),

    // Each `findPoint` sets the target of the move right after it, so the pairs must stay
    // together. The wait for a tap is set up before the first leg, so that it covers the whole way
    // out.
    playTruant: () =>
        inState(
            'play_truant',
            findPoint(PRE_POINT.EVENT_TRUANT),
            stu('SetUpStuInteractiveWaitTypeNode', { state: 'play_truant' }),
            stu('StudentMoveTo', { isTruancy: true }),
            findPoint(PRE_POINT.SHCOOL_LEAVE),
            stu('StudentMoveTo', { isTruancy: true }),
            stu('StuEventAutoEndNode'),
        ),

    // Names its own state at the end, so the branch starts over until something else changes the
    // state. Hiding comes after the walk and the short wait, so the student doesn't vanish on the
    // way.
    specialLeave: () =>
        inState(
            'go_special_leave',
            getRandomGridBt('nightStops'),
            getMoveBt('go_special_leave'),
            wait(200),
            getNpcSwitchHideBt(false),
            use('special_leave'),
            getOverBt('go_special_leave'),
        ),

    // `ArrvingBlackrooming` and `LeaveBlackroom` enclose a stay of 60,000 ms and belong together.
    // The point is the one that `SpecialNpcCompleteNode.stop` walks to.
    goBlackroom: () =>
        inState(
            'go_blackroom',
            findPoint(PRE_POINT.EVENT_BLACK),
            stu('StudentMoveTo', { state: 'go_blackroom' }),
            stu('ArrvingBlackrooming'),
            wait(60_000),
            stu('LeaveBlackroom'),
            getOverBt('go_classroom'),
        ),

    goFighting: () => waitForPartner('go_fight'),
    goPuppyLove: () => waitForPartner('puppy_love'),

    // Here `puppy_love` is the `used` key of the sleep, not the state, so renaming the state of
    // `goPuppyLove` must not blindly change it.
    groupEventTime: () =>
        inState(
            'group_event_time',
            stu('StudentSleepNode', { used: 'puppy_love', animationKey: 'love' }),
            stu('StuEventAutoEndNode'),
        ),

    // ---- wishes

    checkError: () => inState('go_check_error', npc('NpcInspectEndNode'), wait(1500)),

    // The wait keeps the student in this state for 10 seconds between the effect and the end node.
    guideUnlock: () =>
        inState('go_guide_unlock', npc('NpcUnlockEffectNode'), wait(10_000), npc('NpcGuideUnlockEndNode')),
};
