import { popNew } from 'app_a/util/open';
import type { readResults } from 'app_c/statistics/figures';
import { notify } from 'zu_gui/widget/event';
import { Widget } from 'zu_gui/widget/widget';

const BAR = 597;

/** How far the school is from its next level, and who teaches how well. */
export class Achievement extends Widget<ReturnType<typeof readResults>> {
    /** A bar that is full when enough is there, also when nothing is asked for. */
    bar(value: number, goal: number) {
        return value >= goal ? BAR : Math.round((BAR * value) / goal);
    }

    appoint() {
        popNew('app_c-appoint-client-appoint_page-appoint_page');
        notify(this.parentNode, 'ev-close');
    }

    showLevelPage() {
        popNew('app_c-level_des-level_des');
    }
}
