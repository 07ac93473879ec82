import { type Notices, register } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { NpcType } from 'app_b/constant/npc_con';
import { roomGuide } from 'app_b/utils/school_scene_show_tool';
import { REGISTER_KEY } from 'app_b/widget/utils/page_con';
import { Register } from 'app_b/widget/utils/page_register';
import { HandlerResult } from 'zu_utils/util/event';
import type { Main } from './main';

/** What a guide points at. */
export const Hint = { none: 0, home: 1, visitor: 2, clock: 3, flyers: 4 } as const;

/** Index of the appointment button in `bottomBtn`. */
export const APPOINT = 0;
/** Index of the staff button in `bottomBtn`. */
export const STAFF = 1;

/** Points at one of the two buttons in `bottomBtn`, and no longer at the other. */
function pointAt(hud: Main, place: number, newbieType = 0) {
    for (const [i, button] of hud.props.bottomBtn.entries()) button.isTip = i === place;
    hud.change({ newbieType });
}

const pointAtStaff = (newbieType: number) => (hud: Main) => pointAt(hud, STAFF, newbieType);

const HINTS: Record<string, (hud: Main) => void> = {
    getReward: (hud) => hud.change({ showTaskTips: true }),
    toGetCooker: pointAtStaff(NpcType.che),
    toGetFin: pointAtStaff(NpcType.fin),
    toGetTeacher: pointAtStaff(NpcType.tea),
    toApoTea: (hud) => pointAt(hud, APPOINT),
    clickStu(hud) {
        hud.props.showTips = Hint.home;
        popNew('app_c-red_dot-home_arrowTips-home_arrowTips', { showTips: Hint.home });
        hud.paint();
    },
    clickMoney(hud) {
        roomGuide('school01$p_mod_money1');
        hud.change({ showTips: Hint.visitor });
    },
    clickPrince: (hud) => hud.change({ showRightPopbtn: true }),
    clickAdBtn: (hud) => hud.change({ showAdBtn: true }),
    showTime: (hud) => hud.change({ timeshow: true, isNewbieShow: true }),
    clickTmeline: (hud) => hud.change({ showTips: Hint.clock }),
};

type Answers = { [Name in keyof Notices]?: (hud: Main, data: Notices[Name]) => void };

const ANSWERS: Answers = {
    showTips: (hud, what) => HINTS[what]?.(hud),
    guideFlyAd(hud) {
        hud.props.showTips = Hint.flyers;
        popNew('app_c-newbie-client-mask_guide-mask_guide', { isGuide: true, showTips: Hint.flyers });
    },
    handleEffect: (hud, { position, hide }) => hud.hideIcon(position, hide),
    lock: (hud) => hud.change({ lockBottomBtn: true }),
    Unlocking: (hud) => hud.change({ lockBottomBtn: false }),
    'ev-ques': (hud) => hud.quesClick(),
};

/** Passes notices to the main screen while it is open. */
export function answerNotices(findHud: () => Main | undefined) {
    for (const name of Object.keys(ANSWERS) as (keyof Notices)[]) {
        register(name, (data) => {
            const hud = findHud();
            if (hud) ANSWERS[name]?.(hud, data as never);
        });
    }
    Register.add(REGISTER_KEY.lock_library, () => {
        findHud()?.change({ libsIcon: true, libsIconAnim: true });
        return HandlerResult.OK;
    });
}
