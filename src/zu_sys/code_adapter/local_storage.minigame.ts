const keys = () => wx.getStorageInfoSync().keys;

/** Implements `localStorage` with the host's storage. */
export const localStorage = {
    get length() {
        return keys().length;
    },

    key: (index: number) => keys()[index] ?? null,

    getItem(key: string): string | null {
        const value = wx.getStorageSync(key);
        // Some hosts return an empty text for a key that was never written.
        return value === '' || value == null ? null : String(value);
    },

    setItem: (key: string, value: unknown) => wx.setStorageSync(key, String(value)),
    removeItem: (key: string) => wx.removeStorageSync(key),

    clear() {
        for (const key of keys()) wx.removeStorageSync(key);
    },
};
