import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { levels, OPPONENT } from 'app_c/school_competition/samples';
import { type Line, process } from './test';

interface Props {
    /** Name of the level in which the battle was fought. */
    level: string;
    /** Name of the opposing school. */
    school: string;
    isWin: boolean;
    process: Line[];
}

/** Shows the log of a battle. */
export class WarReport extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        const sample = { level: levels[1].name, school: OPPONENT, isWin: true };
        this.props = { ...sample, ...this.props, process: process.data };
    }

    closePage() {
        this.ok?.();
    }
}
