import { expect, it, vi } from 'vitest';
import { testBenchLevel } from './benchmark';

it('measures the device in a worker, and rejects if that fails', async () => {
    const workers: Worker[] = [];
    const started = vi.fn(function (this: Worker) {
        workers.push(Object.assign(this, { postMessage: vi.fn(), terminate: vi.fn() }));
    });
    vi.stubGlobal('window', { winit: { benchmark: 'benchmark.js' } });
    vi.stubGlobal('Worker', started);
    const [measured, broken] = [testBenchLevel(), testBenchLevel()];
    expect(started).toBeCalledWith('benchmark.js');
    expect(workers[0].postMessage).toBeCalledWith('run');
    const cpu = { count: 3000, time: 30 };
    workers[0].onmessage!({ data: { cpu } } as MessageEvent);
    workers[1].onerror!({} as ErrorEvent);
    expect(await measured).toEqual({ cpu });
    const nothing = { count: -1, time: -1 };
    await expect(broken).rejects.toEqual({ cpu: nothing, memory: nothing });
    for (const worker of workers) expect(worker.terminate).toBeCalled();
    vi.stubGlobal('Worker', undefined);
    await expect(testBenchLevel()).rejects.toEqual({ cpu: nothing, memory: nothing });
    vi.unstubAllGlobals();
});
