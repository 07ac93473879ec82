import { reportFailure } from 'zu_utils/util/failure';

const seen = new Map<string, number>();

/**
 * Reports an error that doesn't stop the simulation. A repeated error is reported at its 1st, 2nd, 4th, 8th occurrence
 * and so on.
 */
export function reportFault(where: string, error: unknown) {
    const key = `${where}: ${error}`;
    const times = (seen.get(key) ?? 0) + 1;
    seen.set(key, times);
    if ((times & (times - 1)) === 0) reportFailure(where, error);
}
