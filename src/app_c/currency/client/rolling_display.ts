import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { getRollSys } from 'app_b/utils/school_scene_show_tool';
import type { RollType, SchoolRollingSys } from 'app_c/ecs/system/school_rolling_sys';

/** Base class of the money, income and diamond displays. Money and income count up when they rise. */
export abstract class RollingDisplay<Props, State = unknown> extends WidgetWithDefaults<Props, State> {
    protected abstract readonly rollType: RollType;

    override create() {
        super.create();
        this.setSysWiatList();
        // Registers the list again on removal, in case the system was created after this display.
        this.atEnd(() => this.setSysWiatList());
    }

    /** Registers the live list of open displays of this type with `SchoolRollingSys`. */
    setSysWiatList() {
        (getRollSys() as SchoolRollingSys | undefined)?.addWiatUpdateView(this.rollType, this.forelet!.widgets);
    }
}
