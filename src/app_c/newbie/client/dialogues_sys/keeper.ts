import { save_con } from 'app_a/cmd/data_con';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { isAway } from 'app_b/scene/world_init';
import { type GuideName, guideNow } from 'app_b/utils/guide_tool';
import { isMarkerVisible } from 'app_b/utils/school_scene_show_tool';
import { closePopUps } from 'app_b/widget/utils/open_screen';
import { leadOn } from 'app_c/ecs/system/school_opening';
import { PauseSingle } from 'zu_common/scene/single/global';
import { getRoot } from 'zu_gui/main';
import type { Widget } from 'zu_gui/widget/widget';
import { guide, pause, startDialog } from './lead';
import { goOnAlone } from './recovery_newbie';
import { talk } from './talk';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/newbie/client/dialogues_sys/keeper': typeof import('app_c/newbie/client/dialogues_sys/keeper');
    }
}

// Players wait, tap beside the finger, leave and come back. Whatever they did, a guide either shows what to do next, or
// the school is bringing it about.

const LOOK = 1000;
/** Looks without anything to do before the guide leads on, and where somebody may still come. */
const MAX_IDLE_LOOKS = 5;
const MAX_IDLE_LOOKS_BY_GUIDE: Partial<Record<GuideName, number>> = { first: 60, tasks: 60, library: 60 };
/** Nobody taps so often for so many looks where a tap does something. */
const IN_VAIN = { taps: 12, looks: 5 };

/** What tells the player to tap: the secretary and others who speak, a finger, a celebration. */
const LEADS = [
    'app_c-newbie-client-newbie_story-newbie_story',
    'app_c-newbie-client-score-score',
    'app_c-red_dot-arrowTips-arrowTips',
    'app_c-stage_reward-client-conversation-conversation',
    'app_c-recruit-client-show_recruit-show_recruit',
    'app_c-term_tips-term_tips',
];
const leads = (screen: Widget): boolean => LEADS.includes(screen.name) || screen.children.some(leads);

/** These come and go by themselves, a refusal among them. */
const PASSING = [
    'app_a-widget-tips-tips',
    'app_c-gold-gold_msg',
    'app_c-time_tips-time_tips',
    'app_c-time_tips-sub_tips-sub_tips',
];

/** Takes away whatever is open, and makes what the step needs. */
function beginStepAnew() {
    closePopUps();
    Interaction.senceHandleClick();
    if (guide().step === 0) startDialog(TidGroup.School);
    else leadOn(save_con.world);
}

/** What changes when a player gets on. */
function findPlace() {
    const { step, middleEaxmStep, libraryStep } = guide();
    const screens = getRoot().children.flatMap(({ name }) => (PASSING.includes(name) ? [] : name));
    return [step, middleEaxmStep, libraryStep, talk.current()?.tid, ...screens].join();
}

/** How many looks in a row somebody has been leading, or nobody while the clock stood or went. */
let [led, lost] = [0, 0];
let hasStood = false;
let place = '';
let looksThere = 0;
let tapsThere = 0;

function isTappingInVain() {
    const now = findPlace();
    if (now !== place) looksThere = tapsThere = 0;
    place = now;
    return ++looksThere > IN_VAIN.looks && tapsThere > IN_VAIN.taps;
}

function look() {
    const clock = save_con.world.single(PauseSingle);
    const leader = guideNow(guide());
    const isAsleep = guide().isNewbie && clock.speedRate !== 1;
    if (!leader || isAsleep || isAway()) {
        led = lost = tapsThere = 0;
        return;
    }
    const isLed = isMarkerVisible() || getRoot().children.some(leads);
    led = isLed ? led + 1 : 0;
    lost = isLed || clock.isPause !== hasStood ? 0 : lost + 1;
    hasStood = clock.isPause;
    // Whoever was hired just now still walks in.
    if (led > 2 && !clock.isPause) pause();
    const isLost = lost >= ((!clock.isPause && MAX_IDLE_LOOKS_BY_GUIDE[leader]) || MAX_IDLE_LOOKS);
    if (!isLost && !(isTappingInVain() && isLed)) return;
    lost = tapsThere = 0;
    if (isLed || clock.isPause || !goOnAlone(guide())) beginStepAnew();
}

/** From now on no guide loses its player. */
export function keepGuides() {
    getRoot().addDownListener(() => tapsThere++);
    setInterval(look, LOOK);
}
