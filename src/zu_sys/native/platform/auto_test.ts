/*
 * Turns automated tests off: `isEnable` resolves to false, and registered scripts are dropped
 * without running.
 */
import { nothing } from '../silent';

export const isEnable = async () => false;
export const registerRunScript = async (_query: string, _names: string, _runner: (...args: unknown[]) => unknown) => {};
export const getAttr: (query: string, names: string, id: number) => unknown = nothing;
