import { reportFailure } from './failure';

/** Modules that `reach` can return, with the types of their exports. Each module adds itself. */
// biome-ignore lint/suspicious/noEmptyInterface: the modules fill it
export interface Reachable {}

const self = 'zu_utils/util/reach';
const isDefined = (name: string) => globalThis._$zu?._modules.get(name)?.isDef;

/**
 * Returns the exports of a module without importing it. Returns undefined in a headless school. In the game, a missing
 * module is also reported as an error.
 */
export function reach<Name extends keyof Reachable>(name: Name): Reachable[Name] | undefined {
    if (!isDefined(name) && !isDefined(self)) return undefined;
    try {
        return _$zu.require(name) as Reachable[Name];
    } catch (error) {
        reportFailure(name, error);
        return undefined;
    }
}
