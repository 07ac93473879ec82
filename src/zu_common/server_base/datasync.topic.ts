/** Remote call that makes the server send a row again. */
export const syncDb = 'zu_common/server_base/datasync.syncDb';
