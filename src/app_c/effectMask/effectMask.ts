import { notifyMsg, register } from 'app_a/util/notice';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { EffectScene } from 'app_b/scene/manage/effect_scene';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { Forelet } from 'zu_gui/widget/forelet';

const NAME = 'app_c-effectMask-effectMask';

interface Props {
    /** Model of the effect that plays. */
    modelName: string;
    /** Whether a tap may end the effect, once `delay` milliseconds have passed. */
    manual?: boolean;
    delay?: number;
    tip?: boolean;
}

const hideHud = (hide: boolean) => notifyMsg('handleEffect', { position: 'bottom', hide });

export const closeForelet = new Forelet();

/** Covers the screens while a celebration effect plays. */
export class Close extends WidgetWithDefaults<Props> {
    override firstPaint() {
        super.firstPaint();
        hideHud(true);
        const timer = setTimeout(() => {
            this.props.tip = true;
            this.paint();
        }, this.props.delay ?? 0);
        this.atEnd(() => {
            clearTimeout(timer);
            hideHud(false);
        });
    }

    exitEffect() {
        const { manual, tip, modelName } = this.props;
        if (!manual || !tip) return;
        const { modelMap, cardMap, resetModel } = EffectSceneModelManage;
        resetModel(modelName);
        if (modelMap.size === 0 && cardMap.size === 0) EffectScene.pause();
        this.autoExit();
    }

    autoExit() {
        this.ok?.();
    }
}

register('endEffect', () => {
    for (const mask of [...closeForelet.widgets]) if (mask.name === NAME) (mask as Close).autoExit();
});
