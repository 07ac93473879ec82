import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

interface Half {
    isShown: boolean;
    angle: number;
}

export const progressForelet = new Forelet();

const HOUR = 30;
const hidden: Half = { isShown: false, angle: 0 };

/** Shows the rest of the game hour as a ring, made of two halves. */
export class ProgressAnim extends Widget<{ left: Half; right: Half }> {
    override create() {
        super.create();
        this.props = { left: hidden, right: hidden };
    }

    updateProgress(seconds: number) {
        const phase = seconds % HOUR;
        const angle = (phase * 360) / HOUR;
        const isFirstHalf = phase >= 1 && phase <= HOUR / 2;
        this.props = {
            left: { isShown: phase > 0, angle: isFirstHalf ? 0 : angle - 180 },
            right: { isShown: isFirstHalf, angle },
        };
        this.paint();
    }
}
