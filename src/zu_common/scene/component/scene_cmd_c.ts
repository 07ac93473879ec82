import { Component, writeNotify } from 'zu_utils/util/ecs';
import type { LocalTransform } from './scene_c';

export interface SpriteInfo {
    /** Name of a prefab, or of a model if there is no such prefab. */
    pid: string;
    /** Name of the new instance: the path from the root, such as "school01$cla01". */
    uname: string;
    /** [position, rotation, scaling]. By default, those in the parent's prefab. */
    loc?: [LocalTransform['pos'], LocalTransform['rot'], LocalTransform['scl']] | null;
}

/** Writing a value adds an instance to the scene. */
export class SpriteCmd {
    @writeNotify value: SpriteInfo | undefined = undefined;
}

/** Writing a `uname` removes that instance from the scene. */
export class PreferbEntytyDestroyCmdC {
    @writeNotify uname: string | undefined = undefined;
}

/** Writing a terrain id sends the entity there. The path is appended to its current legs. */
export class MoveCmdC extends Component {
    @writeNotify targetLoc: number | undefined = undefined;
}
