import type { MiniGameHost } from '../host/minigame';

const scope = globalThis as unknown as Record<string, MiniGameHost | undefined>;

// Hosts of other makers answer to the same calls.
const others = ['tt', 'hbs', 'qg', 'qq'];
scope.wx ??= others.map((name) => scope[name]).find(Boolean);

wx.setEnableDebug ??= (options) => options?.success?.({});
