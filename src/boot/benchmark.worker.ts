import { murmurhash3_32s } from 'zu_utils/util/hash';

const MEASURE_TIME_MS = 30;

// Measures the speed of the device: counts how often it can hash a short text.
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
