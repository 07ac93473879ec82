import { ModelManager } from '../model/model_manager';
import { RenderKind, RenderModel } from '../model/render_model';

/**
 * Contact shadow that can be attached to any node, once `Init` has run. The school's characters use
 * `OptimizeNpcShadow` instead.
 */
export class RenderNpcShadow extends RenderModel {
    static readonly ClassName = 'npc_shadow';

    static Init(): void {
        const { ClassName } = RenderNpcShadow;
        ModelManager.registKind(new RenderKind(ClassName, `transparent/${ClassName}/`, false), RenderNpcShadow);
    }
}
