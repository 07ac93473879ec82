import type { school_levelCfg } from 'app_b/cfg/school_level/level.struct';
import { getLevels } from 'app_c/level_des/levels';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const levelDesForelet = new Forelet();

/** Lists all levels: what they require and what they give. */
export class LevelDes extends Widget<{ levels: school_levelCfg[] }> {
    override create() {
        super.create();
        this.props = { levels: [...(getLevels()?.values() ?? [])] };
    }

    closePage() {
        close(this);
    }
}
