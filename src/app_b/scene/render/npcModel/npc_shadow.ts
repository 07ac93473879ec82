import { ModelManager } from '../model/model_manager';
import { RenderKind, RenderModel } from '../model/render_model';

/**
 * The soft dark below whatever walks, for those who aren't in the school's tree: people have theirs from its pool. It is
 * known once somebody has called `Init`.
 */
export class RenderNpcShadow extends RenderModel {
    static readonly ClassName = 'npc_shadow';

    static Init(): void {
        const { ClassName } = RenderNpcShadow;
        ModelManager.registKind(new RenderKind(ClassName, `transparent/${ClassName}/`, false), RenderNpcShadow);
    }
}
