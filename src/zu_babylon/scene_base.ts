export type { SceneRenderFlags } from './base';
export {
    AppendModelObj,
    type IModelAnimOpt,
    type IModelAttachOpt,
    type IModelChildOpt,
    type IModelOpt,
    ModelObj,
} from './model_obj';
export type { IImageSolt } from './render3d/plain_material';
export { type Scene3DEventInfo, SceneStruct } from './scene_struct';
export { SceneStructBase } from './scene_struct_base';
export { type ITransformCfg, ResourcePaths } from './scene_tool';
