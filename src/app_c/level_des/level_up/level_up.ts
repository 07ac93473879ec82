import { levelBtnForelet } from 'app_c/level_des/level/level';
import { readLevel } from 'app_c/level_des/levels';
import { bookFlyAnim, hiddenNodeAnim, moveInternetCard } from 'app_c/widget/tool/anim';
import { close } from 'zu_gui/main';
import { getRealNode } from 'zu_gui/widget/painter';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    level: number;
    name: string;
    showTitle: boolean;
    showBand: boolean;
    showButton: boolean;
}

const ASIDE = 200;

/** Celebrates a new level. Then the badge flies to its place on the main screen. */
export class LevelUpPage extends Widget<Props> {
    get previous() {
        return Math.max(1, this.props.level - 1);
    }

    override create() {
        super.create();
        this.props = { ...readLevel(), showTitle: true, showBand: true, showButton: false };
        // Updates the badge on the main screen, also if a guide closes the page before the animation ends.
        this.atEnd(() => {
            for (const button of levelBtnForelet.widgets) (button as unknown as { refresh(): void }).refresh();
        });
    }

    bandShown() {
        this.change({ showButton: true });
    }

    onClick() {
        if (!this.props.showButton) return;
        this.change({ showTitle: false, showButton: false });
        hiddenNodeAnim(this, 'levelbg', () => {
            this.change({ showBand: false });
            moveInternetCard(this, 'levelIcon', () => this.flyHome(), 1000, ASIDE, 0);
        });
    }

    private flyHome() {
        const placeOf = (screen: Widget | undefined, id: string) =>
            getRealNode(findNodeByAttr(screen?.tree, 'id', id))?.getBoundingClientRect();
        const from = placeOf(this, 'levelIcon');
        const home = placeOf(levelBtnForelet.widgets[0], 'badge');
        const land = () => close(this);
        if (!from || !home) {
            land();
            return;
        }
        // Offset between the top left corners, because the animation scales the badge about that corner.
        const [x, y] = [ASIDE + home.x - from.x, home.y - from.y];
        bookFlyAnim(this, 'levelIcon', -y, -x, land, 1, home.width / from.width, 0, ASIDE, 0);
    }

    private change(props: Partial<Props>) {
        Object.assign(this.props, props);
        this.paint();
    }
}
