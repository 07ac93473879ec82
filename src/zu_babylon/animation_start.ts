/*
 * Takes a snapshot of animated properties at construction and writes it back on request, as often
 * as needed.
 */
import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';

interface Start {
    holder: Record<string, unknown>;
    property: string;
    value: unknown;
}

const copyOf = (value: unknown): unknown =>
    typeof (value as { clone?: () => unknown } | null)?.clone === 'function'
        ? (value as { clone: () => unknown }).clone()
        : value;

/** Stores the initial values of all properties that a model's animations change. */
export class AnimationStart {
    private readonly starts: Start[] = [];

    constructor(groups: AnimationGroup[]) {
        const seen = new Map<unknown, Set<string>>();
        for (const { animation, target } of groups.flatMap((group) => group.targetedAnimations)) {
            const known = seen.get(target) ?? new Set();
            seen.set(target, known);
            const path = animation.targetPropertyPath;
            // Several groups may animate the same property, so each pair of target and path is
            // stored once.
            if (known.has(path.join('.'))) continue;
            known.add(path.join('.'));
            // For the path position.x, the holder is target.position and the property is x; a path
            // of one name leaves the target itself as holder.
            const holder = path.slice(0, -1).reduce((at, name) => at[name], target);
            const property = path[path.length - 1];
            this.starts.push({ holder, property, value: copyOf(holder[property]) });
        }
    }

    restore(): void {
        // Copied again, because an animation could otherwise change the stored value in place.
        for (const { holder, property, value } of this.starts) holder[property] = copyOf(value);
    }
}
