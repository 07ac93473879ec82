import { getRollSys } from 'app_b/utils/school_scene_show_tool';
import type { RollType, SchoolRollingSys } from 'app_c/ecs/system/school_rolling_sys';
import { Widget } from 'zu_gui/widget/widget';

/** Shows an amount that counts up when it rises. */
export abstract class RollingDisplay<Props, State = unknown> extends Widget<Props, State> {
    protected abstract readonly rollType: RollType;

    override create() {
        super.create();
        this.setSysWiatList();
        // Registers again, in case the system was only created after this display.
        this.atEnd(() => this.setSysWiatList());
    }

    /** Registers the live list of the open displays of this type with the system that counts. */
    setSysWiatList() {
        (getRollSys() as SchoolRollingSys | undefined)?.addWiatUpdateView(this.rollType, this.forelet!.widgets);
    }
}
