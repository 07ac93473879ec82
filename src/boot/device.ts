import { testBenchLevel } from './benchmark';
import { hasGpu } from './graphics';

interface Device {
    /** User agent of the browser that was measured. */
    agent: string;
    benchLevelTest: Awaited<ReturnType<typeof testBenchLevel>>;
    antialias: boolean;
}

const key = 'device';

const readStored = (): Device | undefined => {
    try {
        const device: Device | null = JSON.parse(localStorage.getItem(key) ?? 'null');
        return device?.agent === navigator.userAgent ? device : undefined;
    } catch {
        return undefined;
    }
};

const store = (device: Device) => {
    try {
        localStorage.setItem(key, JSON.stringify(device));
    } catch (error) {
        console.warn('the next start measures the device again', error);
    }
};

/**
 * Returns what the device can do. If a result is stored, returns it without waiting for the new measurement, which can
 * only improve the stored result for the next start.
 */
export const readDevice = async (script: string): Promise<Device> => {
    const known = readStored();
    const measure = async () => {
        const test = testBenchLevel(script).catch((failed) => failed);
        const antialias = known?.antialias ?? hasGpu();
        const device = { agent: navigator.userAgent, benchLevelTest: await test, antialias };
        // Other work can only make a device look slower than it is.
        if (device.benchLevelTest.cpu.count > (known?.benchLevelTest.cpu.count ?? 0)) store(device);
        return device;
    };
    const measured = measure();
    return known ?? measured;
};
