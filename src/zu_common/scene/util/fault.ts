import { reportFailure } from 'zu_utils/util/failure';

const seen = new Map<string, number>();

/** Reports an error that one frame, tree or listener may survive. One that keeps coming is told ever more rarely. */
export function reportFault(where: string, error: unknown) {
    const key = `${where}: ${error}`;
    const times = (seen.get(key) ?? 0) + 1;
    seen.set(key, times);
    if ((times & (times - 1)) === 0) reportFailure(where, error);
}
