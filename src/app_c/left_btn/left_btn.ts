import { save_con } from 'app_a/cmd/data_con';
import { playOn } from 'app_a/util/play';
import { ClickLeftBtnCmdC } from 'app_b/ecs/component/school_fun_c';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const leftBtnForelet = new Forelet();

const HIDDEN = 'translateX(-150px)';
const SHOWN = 'translateX(0px)';

/** Button at the left edge, shown while there are unread messages. */
export class LeftBtnPage extends Widget {
    showBtn() {
        this.slide(HIDDEN, SHOWN);
    }

    hiddenBtn() {
        this.slide(SHOWN, HIDDEN);
    }

    click() {
        save_con.world.single(ClickLeftBtnCmdC).click();
    }

    private slide(from: string, to: string) {
        playOn(this, undefined, { name: 'slideAnim', duration: 500, steps: { transform: [0, from, 1, to] } });
    }
}
