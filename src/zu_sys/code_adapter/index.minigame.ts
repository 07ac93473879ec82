/*
 * Detects the mini-game host, stores its name globally and loads the matching adapter, or
 * `app_other` if there is none. The platform and wasm imports run before the code here. Host
 * errors and the return of the network are passed on as page events.
 */
import './platform.minigame';
import './wasm.minigame';
import { dispatchEvent } from '../native/base/event';
import { AppName } from '../native/base/system_info';

const scope = globalThis as unknown as Record<string, unknown>;
const marks: [string, AppName][] = [
    ['qq', AppName.QQMinigame],
    ['tt', AppName.TTMinigame],
    ['hbs', AppName.HWMinigame],
];
/** Phone makers whose hosts share the global name `qg`. */
const brands: Record<string, AppName> = {
    OPPO: AppName.OPMinigame,
    oppo: AppName.OPMinigame,
    VIVO: AppName.VVMinigame,
    vivo: AppName.VVMinigame,
};

/** Returns which mini-game host this is. */
export const getAppName = ({ brand }: { brand: string }): AppName => {
    // The first mark found wins, so a host with both `tt` and `wx` counts as `TTMinigame`.
    const known = marks.find(([name]) => scope[name])?.[1];
    if (known) return known;
    // Tested before `wx`, because a host with `qg` can have `wx` too. The own-property check keeps
    // inherited names from matching as brands.
    if (scope.qg) return Object.hasOwn(brands, brand) ? brands[brand] : AppName.Unkown;
    return scope.wx ? AppName.WXMinigame : AppName.Unkown;
};

const adapters: Partial<Record<AppName, string>> = {
    [AppName.HWMinigame]: 'zu_sys/code_adapter/app_hawei',
    [AppName.OPMinigame]: 'zu_sys/code_adapter/app_oppo',
    [AppName.VVMinigame]: 'zu_sys/code_adapter/app_vivo',
};

// Passes uncaught errors to the same handlers as in a page.
wx.onError?.(({ message, stack }) => globalThis.onerror?.(message, '', 0, 0, { name: '', message, stack }));
wx.onUnhandledRejection?.((event) => dispatchEvent('unhandledrejection', event));

// Only a change to connected is passed on; losing the network sends nothing.
wx.onNetworkStatusChange?.(({ isConnected }) => isConnected && dispatchEvent('online', {}));

globalThis._$platform_app_name = getAppName(wx.getSystemInfoSync());
_$zu.require(adapters[globalThis._$platform_app_name as AppName] ?? 'zu_sys/code_adapter/app_other');
