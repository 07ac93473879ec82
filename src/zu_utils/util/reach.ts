import { reportFailure } from './failure';

/**
 * What is called by name: it lies above its callers, or draws what a school without a screen only counts. Each of these
 * modules adds itself.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the modules fill it
export interface Reachable {}

const self = 'zu_utils/util/reach';
const isThere = (name: string) => globalThis._$zu?._modules.get(name)?.isDef;

/**
 * The exports of a module that the caller may not import, found when they are needed. A school without a screen has
 * none of them; where the game itself was loaded, one that is missing is a failure.
 */
export function reach<Name extends keyof Reachable>(name: Name): Reachable[Name] | undefined {
    if (!isThere(name) && !isThere(self)) return undefined;
    try {
        return _$zu.require(name) as Reachable[Name];
    } catch (error) {
        reportFailure(name, error);
        return undefined;
    }
}
