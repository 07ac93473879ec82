interface Figures {
    count: number;
    time: number;
}

const failed = { cpu: { count: -1, time: -1 }, memory: { count: -1, time: -1 } };

/** How fast the device is, measured beside the page so that nothing stands still. */
export const testBenchLevel = (script: string) =>
    new Promise<{ cpu: Figures }>((resolve, reject) => {
        try {
            const worker = new Worker(script);
            worker.onmessage = ({ data }) => {
                worker.terminate();
                resolve(data);
            };
            worker.onerror = () => reject(failed);
            worker.postMessage('run');
        } catch {
            reject(failed);
        }
    });
