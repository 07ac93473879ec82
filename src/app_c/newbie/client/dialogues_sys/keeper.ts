import { save_con } from 'app_a/cmd/data_con';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { isAway } from 'app_b/scene/world_init';
import { guideNow } from 'app_b/utils/guide_tool';
import { markedRoom } from 'app_b/utils/school_scene_show_tool';
import { leadOn } from 'app_c/ecs/system/school_opening';
import { PauseSingle } from 'zu_common/scene/single/global';
import { getRoot } from 'zu_gui/main';
import type { Widget } from 'zu_gui/widget/widget';
import { fetch, guide, pause } from './lead';
import { goOnAlone } from './recovery_newbie';

// Players wait, tap beside the finger, leave and come back. Whatever they did, a guide either shows what to do next, or
// the school is bringing it about.

const LOOK = 1000;
/** Looks without anything to do before the guide leads on: while the clock stands, and while somebody may still come. */
const PATIENCE = { standing: 5, running: 60 };

/** What tells the player to tap: the secretary and others who speak, a finger, a celebration. */
const LEADS = [
    'app_c-newbie-client-newbie_story-newbie_story',
    'app_c-newbie-client-score-score',
    'app_c-red_dot-arrowTips-arrowTips',
    'app_c-stage_reward-client-conversation-conversation',
    'app_c-recruit-client-show_recruit-show_recruit',
    'app_c-term_tips-term_tips',
];
/** These stay when the guide begins its step anew. */
const STAYS = ['app_c-main-client-main', 'app_c-newbie-client-guide-guide'];

const leads = (screen: Widget): boolean => LEADS.includes(screen.name) || screen.children.some(leads);

/** Takes away whatever is open, and makes what the step needs. */
function beginStepAnew() {
    for (const { widget } of [...getRoot().backList].reverse()) if (!STAYS.includes(widget.name)) widget.cancel?.();
    Interaction.senceHandleClick();
    leadOn(save_con.world);
}

/** How many looks in a row somebody has been leading, or nobody. */
let [led, lost] = [0, 0];

function look() {
    const clock = fetch(PauseSingle);
    const isAsleep = guide().isNewbie && clock.speedRate !== 1;
    if (!guideNow(guide()) || guide().step === 0 || isAsleep || isAway()) {
        led = lost = 0;
    } else if (markedRoom() || getRoot().children.some(leads)) {
        lost = 0;
        // Whoever was hired just now still walks in.
        if (++led > 2 && !clock.isPause) pause();
    } else {
        led = 0;
        if (++lost < (clock.isPause ? PATIENCE.standing : PATIENCE.running)) return;
        lost = 0;
        if (clock.isPause || !goOnAlone(guide())) beginStepAnew();
    }
}

/** From now on no guide loses its player. */
export const keepGuides = () => void setInterval(look, LOOK);
