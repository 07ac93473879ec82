/*
 * Turns a table of screen names and props into console commands that take no arguments. Calling a
 * command resolves its props and hands them with the screen name to popNew. Props that depend on
 * the running game are written as functions, so they are computed at the moment of opening and not
 * when the module loads. If reach doesn't give the module with popNew, the command does nothing,
 * and its props aren't computed either.
 */
import { save_con } from 'app_a/cmd/data_con';
import { NpcType } from 'app_b/constant/npc_con';
import { RewardType } from 'app_b/scene/component/reward_c';
import { reach } from 'zu_utils/util/reach';

/**
 * Kept loose on purpose of the table: the compiler doesn't compare an entry with what its screen
 * expects, so a renamed prop has to be changed here by hand.
 */
type Props = Record<string, unknown>;

/**
 * Stays a function because the world and its staff are only known when the command runs. `currNpc`
 * is undefined if the staff module can't be reached or there is no teacher.
 */
const firstTeacher = () => ({ currNpc: reach('app_c/recruit/staff')?.staffOfType(save_con.world, NpcType.tea)?.[0] });

/** Screens that can be opened from the browser's console, with their props, by command name. */
const screens: Record<string, [screen: string, props?: Props | (() => Props | undefined)]> = {
    // ---- the school
    popQues: ['app_c-stage_reward-client-question-question', { type: RewardType.QA, taskId: 1 }],
    popRes: ['app_c-stage_reward-client-result-result', { type: RewardType.QA, isRight: true }],
    popAnim: ['app_c-widget-success_anim-success_anim'],
    testFlyers: ['app_c-dialog_box-dialog_box', { type: 'flyers' }],
    iiiii: ['app_c-term_tips-term_tips', { ter: 1, day: 1 }],
    testAppoint: ['app_c-level_des-level_des'],
    levelup: ['app_c-level_des-level_up-level_up'],
    testAchPage: ['app_c-statistics-achievement-achievement', () => reach('app_c/statistics/figures')?.readResults()],
    testGraduation: ['app_c-graduation-client-new_graduation'],
    testReport: ['app_c-middle_eaxm-client-school_report'],
    testAdPage: ['app_c-dialog_box-night_tips-night_tips'],
    testSubjectPage: ['app_c-time_tips-sub_tips-sub_tips'],
    openTips: ['app_c-time_tips-time_tips'],

    // ---- the staff
    showStopClassPage: ['app_c-stop_class-stop_class', { iconIdx: '09' }],
    testMarket: ['app_c-talent_market-client-market_list-market_list', { npcType: NpcType.tea }],
    testCard: ['app_c-recruit-client-show_recruit-show_recruit', { name: '罗小果', pay: 1000, image: 'mod_student13' }],
    testDetails: ['app_c-recruit-client-npc_details-npc_details', firstTeacher],
    openTeaDetails: ['app_c-teacher_details-client-teacher_details'],

    // ---- the competition
    competition: ['app_c-school_competition-client-school_competition'],
    openWarReport: ['app_c-contest-client-war_report-war_report'],
    openStar: ['app_c-contest-client-tea_levelup-tea_levelup'],
    openPlay: ['app_c-contest-client-play-play_page'],

    // ---- the internet café
    testPage: ['app_c-internet_bar-client-internet_bar'],
    interAd: ['app_c-internet_bar-client-internet_ad-internet_ad'],
    interOver: ['app_c-internet_bar-client-internet_over-internet_over'],
    openRule: ['app_c-internet_bar-client-rule-rule'],
};

/**
 * Props take one of three ways: a function is called, an object is copied, and a missing entry is
 * passed on as undefined. The copy keeps a screen that assigns to its props from changing the
 * table, so `iiiii` starts with ter 1 and day 1 on each call. The copy is shallow, so a nested
 * object would still be shared. `void` keeps the result of popNew out of the console.
 */
export const openers = Object.fromEntries(
    Object.entries(screens).map(([name, [screen, props]]) => [
        name,
        () =>
            void reach('app_a/util/open')?.popNew(
                screen,
                typeof props === 'function' ? props() : props && { ...props },
            ),
    ]),
);
