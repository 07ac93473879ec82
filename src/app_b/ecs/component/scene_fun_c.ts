import { writeNotify } from 'zu_utils/util/ecs';

// Requests from the simulation to the renderer. Most of them have no listeners in a headless school.

/** Character that the camera follows. */
export class CameraFollowTargetCmdC {
    uanme?: string | null;

    clearTarget() {
        this.uanme = null;
    }
}

const NO_DIRECTION = [0, 0, 0] as const;

/** Directions in which the users of facilities look, by the name of the facility. */
export class UseDirectionC {
    _map = new Map<string, readonly number[]>();

    add(uname: string, direction: readonly number[]) {
        this._map.set(uname, direction);
    }

    get(uname: string): readonly number[] {
        return this._map.get(uname) ?? NO_DIRECTION;
    }
}

/** Turns a character in the direction that `UseDirectionC` has for its target. */
export class NpcDirectionShowCmdC {
    @writeNotify data?: { eid: number; target: string };
}

/** Shows or hides a character. */
export class NpcHideFlagShowCmdC {
    @writeNotify info?: { eid: number; state: boolean };
}

interface Clearing {
    eid: number | null;
    /** Effect to remove. Without it, all effects are removed except those in `shield`. */
    effName?: string | null;
    shield?: string[] | null;
}

export class RecoveryPreModelCmdC {
    info: Clearing = { eid: null, effName: null, shield: [] };
    @writeNotify _state = false;

    setClear(eid: number, effName?: string | null, shield?: string[] | null) {
        this.info = { eid, effName, shield };
        this._state = !this._state;
    }

    getInfo() {
        return this.info;
    }
}

/** Requests an animation by its name (`key`), or the one that belongs to an activity (`state`). */
export type AnimationRequest = { entryId: number; key: string } | { entryId: number; state: string };

export class AnimationPlayCmdC {
    @writeNotify appointInfo?: { entryId: number; key: string };
    @writeNotify stateInfo?: { state: string; entryId: number };
    /** Last request by character. Repeated when an opening school has created its models, and after a celebration. */
    readonly latest = new Map<number, AnimationRequest>();

    appointAnimation(entryId: number, key: string) {
        this.appointInfo = this.remember({ entryId, key });
    }

    addState(state: string, entryId: number) {
        this.stateInfo = this.remember({ state, entryId });
    }

    getAppoint() {
        return this.appointInfo;
    }

    getState() {
        return this.stateInfo;
    }

    private remember<R extends AnimationRequest>(request: R) {
        this.latest.set(request.entryId, request);
        return request;
    }
}

interface EffectRequests {
    /** Effects of an activity. A progress bar shows the duration `time`, in simulated milliseconds. */
    stateInfo: { state: string; entryId: number; time?: number | null };
    /** Effects of the facilities that the character works with. */
    manageInfo: { entryId: number; npcType: number; state: string };
    appointInfo: { entryId: number; key: string; effState?: string | null };
    interactInfo: { entryId: number; effState: string; modelName: string; tempArg: boolean };
}

/** Requests an effect. Each field is one kind of request, and listeners check which one was written. */
export class EffectPlayCmdC {
    @writeNotify stateInfo?: EffectRequests['stateInfo'];
    @writeNotify manageInfo?: EffectRequests['manageInfo'];
    @writeNotify appointInfo?: EffectRequests['appointInfo'];
    @writeNotify interactInfo?: EffectRequests['interactInfo'];

    addState(state: string, entryId: number, time?: number | null) {
        this.stateInfo = { state, entryId, time };
    }

    manageEffect(entryId: number, npcType: number, state: string) {
        this.manageInfo = { entryId, npcType, state };
    }

    appointEffcet(entryId: number, key: string, effState?: string | null) {
        this.appointInfo = { entryId, key, effState };
    }

    setInteract(entryId: number, effState: string, modelName: string, tempArg = false) {
        this.interactInfo = { entryId, effState, modelName, tempArg };
    }

    getInfo<K extends keyof EffectRequests>(field: K): EffectRequests[K] | undefined {
        return (this as Partial<EffectRequests>)[field];
    }
}

export class LoadSceneModelRenderCmdC {
    @writeNotify _creat = false;

    load() {
        this._creat = !this._creat;
    }
}

export class LastLoadSceneModelCmdC {
    @writeNotify _creat = false;

    load() {
        this._creat = !this._creat;
    }
}

/** Creates the `ModelObjC` components of a new prefab instance and its children. */
export class PreExtModelShowCmdC {
    @writeNotify uname?: string;
}

/** Starts or ends the celebration of the principal's skill. */
export class StageRewardStartCmdC {
    @writeNotify _state = false;

    start(state: boolean) {
        if (state !== this._state) this._state = state;
    }

    getInfo() {
        return this._state;
    }
}

interface FloatingTip {
    entryId: number;
    tips: string;
    sca: number;
    delay: number;
    image?: string;
    type: string;
    color: string;
}

/** Shows a label over a character's head. */
export class TipShowCmdC {
    @writeNotify tipInfo?: FloatingTip;

    setTip(entryId: number, tips: string, type: string, delay = 0, image?: string, sca = 3, color = '#00ff00') {
        this.tipInfo = { entryId, tips, sca, delay, image, type, color };
    }

    getInfo() {
        return this.tipInfo;
    }
}
