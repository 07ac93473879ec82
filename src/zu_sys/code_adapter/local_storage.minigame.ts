const keys = () => wx.getStorageInfoSync().keys;

/** Texts by name that the host keeps over restarts, used as pages use theirs. */
export const localStorage = {
    get length() {
        return keys().length;
    },

    key: (index: number) => keys()[index] ?? null,

    getItem(key: string): string | null {
        const value = wx.getStorageSync(key);
        // A key that was never written reads as an empty text on some hosts.
        return value === '' || value == null ? null : String(value);
    },

    setItem: (key: string, value: unknown) => wx.setStorageSync(key, String(value)),
    removeItem: (key: string) => wx.removeStorageSync(key),

    clear() {
        for (const key of keys()) wx.removeStorageSync(key);
    },
};
