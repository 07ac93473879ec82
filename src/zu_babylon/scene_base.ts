export { SceneRenderFlags } from './base';
export {
    AppendModelObj,
    type IModelAnimOpt,
    type IModelAttachOpt,
    type IModelChildOpt,
    type IModelOpt,
    type INodeObj,
    type ISceneObj,
    type ITransformObj,
    ModelObj,
} from './model_obj';
export type { IImageSolt, IMaterialSolt } from './render3d/plain_material';
export { type Scene3DEventInfo, SceneStruct } from './scene_struct';
export { SceneStructBase } from './scene_struct_base';
export {
    EffectResPath,
    type ITransformCfg,
    ModelResPath,
    NodeResPath,
    ResPath,
    SceneResPath,
    setResPath,
} from './scene_tool';
