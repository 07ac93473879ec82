import { popNew } from 'app_a/util/open';
import type { readResults } from 'app_c/statistics/figures';
import { notify } from 'zu_gui/widget/event';
import { Widget } from 'zu_gui/widget/widget';

const BAR = 597;

/** Shows how far the school is from its next level, and how well each class is taught. */
export class Achievement extends Widget<ReturnType<typeof readResults>> {
    /** Returns the length of a bar. It is full if the value has reached the goal, and always if the goal is 0. */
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
