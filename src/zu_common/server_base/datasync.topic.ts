/** Asks the server to send a row again. */
export const syncDb = 'zu_common/server_base/datasync.syncDb';
