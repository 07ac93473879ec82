import { leave } from './leave';

const patience = 5000;

/** Whether a new start would find the page: browsers show an empty one of their own in place of what they can't load. */
const isThere = async () => {
    const { href, protocol } = location;
    if (protocol === 'file:') return true;
    const answer = fetch(href, { method: 'HEAD', cache: 'no-store' }).then(
        ({ ok }) => ok,
        () => false,
    );
    return Promise.race([answer, new Promise<false>((done) => setTimeout(done, patience, false))]);
};

/** A page begins anew. Without a line it stays, and does something else. */
export const beginAnew = async (otherwise: () => unknown) => ((await isThere()) ? leave() : void otherwise());

/** What "try again" does: a page begins anew, and with it all that may have gone wrong. */
export const tryAgain = beginAnew;
