import { murmurhash3_32s } from 'zu_utils/util/hash';

const MEASURE_TIME_MS = 30;

// Counts how often a short text can be hashed: that tells how fast the device is.
addEventListener('message', ({ data }) => {
    if (data !== 'run') return;
    const start = performance.now();
    let count = 0;
    while (performance.now() - start < MEASURE_TIME_MS) {
        murmurhash3_32s('abcdefg', 31);
        count++;
    }
    postMessage({ cpu: { time: performance.now() - start, count } });
});
