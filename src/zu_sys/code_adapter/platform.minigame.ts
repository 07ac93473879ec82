import type { MiniGameHost } from '../host/minigame';

const scope = globalThis as unknown as Record<string, MiniGameHost | undefined>;

// Hosts of other companies offer the same API under another name.
const others = ['tt', 'hbs', 'qg', 'qq'];
scope.wx ??= others.map((name) => scope[name]).find(Boolean);

wx.setEnableDebug ??= (options) => options?.success?.({});
