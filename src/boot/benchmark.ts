interface Answer {
    cpu: { count: number; time: number };
}

const failed = { cpu: { count: -1, time: -1 }, memory: { count: -1, time: -1 } };
const TIMEOUT_MS = 1500;

/** How fast the device is, measured beside the page so that nothing stands still. */
export const testBenchLevel = (script = window.winit.benchmark) =>
    new Promise<Answer>((resolve, reject) => {
        const fail = () => reject(failed);
        try {
            const worker = new Worker(script);
            // The game doesn't wait for a measurement that can't be had.
            const timer = setTimeout(fail, TIMEOUT_MS);
            const end = (settle: () => void) => {
                clearTimeout(timer);
                worker.terminate();
                settle();
            };
            worker.onmessage = ({ data }) => end(() => resolve(data));
            worker.onerror = () => end(fail);
            worker.postMessage('run');
        } catch {
            fail();
        }
    });
