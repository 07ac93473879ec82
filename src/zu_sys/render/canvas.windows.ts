import type { WindowsHost } from '../host/windows';

const { Canvas } = globalThis as unknown as WindowsHost;

export const createCanvas = () => new Canvas();
