import { leave } from './shutdown';

const PAGE_CHECK_TIMEOUT_MS = 5000;

/** Whether a new start would find the page: browsers show an empty one of their own in place of what they can't load. */
const isPageReachable = async () => {
    const { href, protocol } = location;
    if (protocol === 'file:') return true;
    const answer = fetch(href, { method: 'HEAD', cache: 'no-store' }).then(
        ({ ok }) => ok,
        () => false,
    );
    return Promise.race([answer, new Promise<false>((done) => setTimeout(done, PAGE_CHECK_TIMEOUT_MS, false))]);
};

/** A page begins anew. Without a line it stays, and does something else. */
export const restart = async (fallback: () => unknown) => ((await isPageReachable()) ? leave() : void fallback());

/** What "try again" does: a page begins anew, and with it all that may have gone wrong. */
export const restartOrRetry = restart;
