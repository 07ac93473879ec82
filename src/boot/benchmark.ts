interface Answer {
    cpu: { count: number; time: number };
}

const failed = { cpu: { count: -1, time: -1 }, memory: { count: -1, time: -1 } };
const TIMEOUT_MS = 1500;

/** Measures the speed of the device in a worker, so that the page doesn't freeze. */
export const testBenchLevel = (script = window.winit.benchmark) =>
    new Promise<Answer>((resolve, reject) => {
        const fail = () => reject(failed);
        try {
            const worker = new Worker(script);
            // A device that can't be measured must not hold up the game.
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
