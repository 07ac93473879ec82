/** Games on the home screen and inside of apps don't call their browser Safari, and have the same databases. */
const isSafari = /^(?!.*Chrom(e|ium)\/).*AppleWebKit\//.test(globalThis.navigator?.userAgent ?? '');
const callTime = 100;
const mostCalls = 20;

const ask = async () => indexedDB.databases?.();

const wake = async () => {
    let isAwake = false;
    const end = () => {
        isAwake = true;
    };
    for (let calls = 0; !isAwake && calls < mostCalls; calls++) {
        await Promise.race([ask().then(end, end), new Promise((done) => setTimeout(done, callTime))]);
    }
};

let awake: Promise<void> | undefined;

/** Safari 14 may open no database until somebody has asked it again and again which ones there are. */
export const databasesAwake = async () => {
    if (!isSafari) return;
    awake ??= wake();
    await awake;
};
