import { leave } from './shutdown';

const PAGE_CHECK_TIMEOUT_MS = 5000;

/** Whether the page can be loaded. Otherwise a reload would replace the game by the browser's error page. */
const isPageReachable = async () => {
    const { href, protocol } = location;
    if (protocol === 'file:') return true;
    const answer = fetch(href, { method: 'HEAD', cache: 'no-store' }).then(
        ({ ok }) => ok,
        () => false,
    );
    return Promise.race([answer, new Promise<false>((done) => setTimeout(done, PAGE_CHECK_TIMEOUT_MS, false))]);
};

/** Reloads the page, or calls `fallback` if it can't be loaded. */
export const restart = async (fallback: () => unknown) => ((await isPageReachable()) ? leave() : void fallback());

/** Action of the button "try again". Reloading the page also resets everything that may have gone wrong. */
export const restartOrRetry = restart;
