/** Games on the home screen and inside of apps don't call their browser Safari, and have the same databases. */
const isSafari = /^(?!.*Chrom(e|ium)\/).*AppleWebKit\//.test(globalThis.navigator?.userAgent ?? '');
const callTime = 100;
const MAX_CALLS = 20;

const listDatabases = async () => indexedDB.databases?.();

const wake = async () => {
    let isAwake = false;
    const end = () => {
        isAwake = true;
    };
    for (let calls = 0; !isAwake && calls < MAX_CALLS; calls++) {
        await Promise.race([listDatabases().then(end, end), new Promise((done) => setTimeout(done, callTime))]);
    }
};

let wakeUp: Promise<void> | undefined;

/** Safari 14 may open no database until somebody has asked it again and again which ones there are. */
export const whenDatabasesReady = async () => {
    if (!isSafari) return;
    wakeUp ??= wake();
    await wakeUp;
};
