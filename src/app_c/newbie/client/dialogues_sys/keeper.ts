import { save_con } from 'app_a/cmd/data_con';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { isAway } from 'app_b/scene/world_init';
import { type GuideName, guideNow } from 'app_b/utils/guide_tool';
import { isMarkerVisible } from 'app_b/utils/school_scene_show_tool';
import { closePopUps } from 'app_b/widget/utils/open_screen';
import { continueCurrentGuide } from 'app_c/ecs/system/school_opening';
import { PauseSingle } from 'zu_common/scene/single/global';
import { getRoot } from 'zu_gui/main';
import type { Widget } from 'zu_gui/widget/widget';
import { guide, pause, startDialog } from './lead';
import { continueAlone } from './recovery_newbie';
import { talk } from './talk';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/newbie/client/dialogues_sys/keeper': typeof import('app_c/newbie/client/dialogues_sys/keeper');
    }
}

// Keeps guides from getting stuck when players wait, tap beside the finger, or leave and come back. A guide must always
// show what to do next, or wait for something that is happening in the school.

const CHECK_INTERVAL_MS = 1000;
/**
 * Number of checks without an instruction on the screen after which a guide counts as stuck. While the clock runs, it
 * is higher for guides that wait for characters.
 */
const MAX_IDLE_CHECKS = 5;
const MAX_IDLE_CHECKS_BY_GUIDE: Partial<Record<GuideName, number>> = { first: 60, tasks: 60, library: 60 };
/** More taps and checks than these without any progress mean that the player taps in vain. */
const IN_VAIN = { taps: 12, checks: 5 };

/** Screens that count as an instruction. */
const LEADS = [
    'app_c-newbie-client-newbie_story-newbie_story',
    'app_c-newbie-client-score-score',
    'app_c-red_dot-arrowTips-arrowTips',
    'app_c-stage_reward-client-conversation-conversation',
    'app_c-recruit-client-show_recruit-show_recruit',
    'app_c-term_tips-term_tips',
];
const leads = (screen: Widget): boolean => LEADS.includes(screen.name) || screen.children.some(leads);

/** Screens that come and go by themselves, such as the tip for a refused command. */
const PASSING = [
    'app_a-widget-tips-tips',
    'app_c-gold-gold_msg',
    'app_c-time_tips-time_tips',
    'app_c-time_tips-sub_tips-sub_tips',
];

/** Closes the pop-ups, and starts the current step of the guide again. */
function restartStep() {
    closePopUps();
    Interaction.senceHandleClick();
    if (guide().step === 0) startDialog(TidGroup.School);
    else continueCurrentGuide(save_con.world);
}

/** Returns a text that changes whenever the player makes progress. */
function describeProgress() {
    const { step, middleEaxmStep, libraryStep } = guide();
    const screens = getRoot().children.flatMap(({ name }) => (PASSING.includes(name) ? [] : name));
    return [step, middleEaxmStep, libraryStep, talk.current()?.tid, ...screens].join();
}

/**
 * `ledChecks`: number of checks in a row with an instruction on the screen. `idleChecks`: number in a row without one,
 * counted again from 0 when the clock stops or starts.
 */
let [ledChecks, idleChecks] = [0, 0];
let wasPaused = false;
let progress = '';
let checksThere = 0;
let tapsThere = 0;

function isTappingInVain() {
    const now = describeProgress();
    if (now !== progress) checksThere = tapsThere = 0;
    progress = now;
    return ++checksThere > IN_VAIN.checks && tapsThere > IN_VAIN.taps;
}

function check() {
    const clock = save_con.world.single(PauseSingle);
    const leader = guideNow(guide());
    const isAsleep = guide().isNewbie && clock.speedRate !== 1;
    if (!leader || isAsleep || isAway()) {
        ledChecks = idleChecks = tapsThere = 0;
        return;
    }
    const isLed = isMarkerVisible() || getRoot().children.some(leads);
    ledChecks = isLed ? ledChecks + 1 : 0;
    idleChecks = isLed || clock.isPause !== wasPaused ? 0 : idleChecks + 1;
    wasPaused = clock.isPause;
    // Pauses only after some checks, because an employee who was just hired still has to walk in.
    if (ledChecks > 2 && !clock.isPause) pause();
    const isStuck = idleChecks >= ((!clock.isPause && MAX_IDLE_CHECKS_BY_GUIDE[leader]) || MAX_IDLE_CHECKS);
    if (!isStuck && !(isTappingInVain() && isLed)) return;
    idleChecks = tapsThere = 0;
    if (isLed || clock.isPause || !continueAlone(guide())) restartStep();
}

/** Starts to check the guides regularly. */
export function keepGuides() {
    getRoot().addDownListener(() => tapsThere++);
    setInterval(check, CHECK_INTERVAL_MS);
}
