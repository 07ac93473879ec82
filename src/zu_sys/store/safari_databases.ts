/**
 * Whether the browser is Safari, or a web view with the same databases: on the home screen and inside apps, the user
 * agent doesn't contain "Safari".
 */
const isSafari = /^(?!.*Chrom(e|ium)\/).*AppleWebKit\//.test(globalThis.navigator?.userAgent ?? '');
const CALL_INTERVAL_MS = 100;
const MAX_CALLS = 20;

const listDatabases = async () => indexedDB.databases?.();

const wake = async () => {
    let isAwake = false;
    const end = () => {
        isAwake = true;
    };
    for (let calls = 0; !isAwake && calls < MAX_CALLS; calls++) {
        await Promise.race([listDatabases().then(end, end), new Promise((done) => setTimeout(done, CALL_INTERVAL_MS))]);
    }
};

let wakeUp: Promise<void> | undefined;

/**
 * Resolves when databases can be opened, or after two seconds. Safari 14 may open none until the list of databases has
 * been requested several times.
 */
export const whenDatabasesReady = async () => {
    if (!isSafari) return;
    wakeUp ??= wake();
    await wakeUp;
};
