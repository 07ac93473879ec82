import { ModelManager } from '../model/model_manager';
import { RenderKind, RenderModel } from '../model/render_model';

/**
 * Contact shadow for walking models outside the school's tree. Characters have theirs from `OptimizeNpcShadow`. Only
 * available after `Init`.
 */
export class RenderNpcShadow extends RenderModel {
    static readonly ClassName = 'npc_shadow';

    static Init(): void {
        const { ClassName } = RenderNpcShadow;
        ModelManager.registKind(new RenderKind(ClassName, `transparent/${ClassName}/`, false), RenderNpcShadow);
    }
}
