import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';

/** Animation to play and whether it loops, by the requested name. */
export type ChangeTable = Record<string, { to: string; isLoop: boolean }>;
type Groups = Map<string, AnimationGroup>;
type Call = (() => void) | undefined;

const tables = new Map<string, ChangeTable>();

const callQuietly = (call: Call) => () => {
    try {
        call?.();
    } catch {
        // An error in a callback must not interrupt the other animations of the scene.
    }
};

const changeTo = (
    animName: string,
    groups: Groups,
    table: ChangeTable,
    current: AnimationGroup | undefined,
    startCall?: Call,
    endCall?: Call,
): AnimationGroup | undefined => {
    const entry = table[animName];
    if (!entry) return undefined;
    const target = groups.get(entry.to);
    if (current) current.loopAnimation = false;
    if (current?.isPlaying) {
        current.onAnimationGroupEndObservable.addOnce(callQuietly(startCall));
    } else if (target) {
        target.onAnimationGroupEndObservable.addOnce(callQuietly(endCall));
        target.play(entry.isLoop);
    }
    return target;
};

/**
 * Changes animations without interrupting the current one. If one is playing, it stops looping, and `startCall` is
 * called at its end. `startCall` must then request the new animation again.
 */
export const AnimationGroupChange = {
    registAnimationGroupChnageCfg(modelName: string, table: ChangeTable): void {
        tables.set(modelName, table);
    },

    getAnimationGroupChnageCfg(modelName: string): ChangeTable | undefined {
        return tables.get(modelName);
    },

    animChangeTo(
        modelName: string,
        animName: string,
        groups: Groups,
        current: AnimationGroup | undefined,
        startCall?: Call,
        endCall?: Call,
    ): AnimationGroup | undefined {
        const table = tables.get(modelName);
        return table && changeTo(animName, groups, table, current, startCall, endCall);
    },

    changeTo,
};
