import { testBenchLevel } from './benchmark';
import { hasGraphicsCard } from './graphics';

interface Device {
    /** The browser that was asked. */
    agent: string;
    benchLevelTest: Awaited<ReturnType<typeof testBenchLevel>>;
    /** Whether edges are drawn smoothly. */
    antialias: boolean;
}

const key = 'device';

const recall = (): Device | undefined => {
    try {
        const device: Device | null = JSON.parse(localStorage.getItem(key) ?? 'null');
        return device?.agent === navigator.userAgent ? device : undefined;
    } catch {
        return undefined;
    }
};

const keep = (device: Device) => {
    try {
        localStorage.setItem(key, JSON.stringify(device));
    } catch (error) {
        console.warn('the next start measures the device again', error);
    }
};

/** What the device can do. Whoever comes back needn't wait for the measurement: it serves the next start. */
export const readDevice = async (script: string): Promise<Device> => {
    const known = recall();
    const measure = async () => {
        const test = testBenchLevel(script).catch((failed) => failed);
        const antialias = known?.antialias ?? hasGraphicsCard();
        const device = { agent: navigator.userAgent, benchLevelTest: await test, antialias };
        // Other work can only make a device look slower than it is.
        if (device.benchLevelTest.cpu.count > (known?.benchLevelTest.cpu.count ?? 0)) keep(device);
        return device;
    };
    const measured = measure();
    return known ?? measured;
};
