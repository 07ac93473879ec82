import { Component, writeNotify } from 'zu_utils/util/ecs';
import type { Placing } from './scene_c';

export interface SpriteInfo {
    /** A prefab, or a model where no prefab has this name. */
    pid: string;
    /** The parent's name, "$" and the own name. */
    uname: string;
    /** [position, rotation, scaling] in place of those of the parent's prefab. */
    loc?: [Placing['pos'], Placing['rot'], Placing['scl']] | null;
}

/** Writing here puts something into the scene. */
export class SpriteCmd {
    @writeNotify value: SpriteInfo | undefined = undefined;
}

/** Writing a name here takes that instance out of the scene. */
export class PreferbEntytyDestroyCmdC {
    @writeNotify uname: string | undefined = undefined;
}

/** Writing a terrain id here sends the entity there. The way is added to the legs that it has already. */
export class MoveCmdC extends Component {
    @writeNotify targetLoc: number | undefined = undefined;
}
