/** Remote call that requests a row from the server. */
export const syncDb = 'zu_common/server_base/datasync.syncDb';
