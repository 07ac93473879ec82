/** Calls that a connection can make before any call of the game. */
export const getRandom = 'zu_pt/base_rpc/rpc_base.getRandom';
export const getAuthState = 'zu_pt/base_rpc/rpc_base.getAuthState';
export const authLogin = 'zu_pt/base_rpc/rpc_base.authLogin';
export const getTimestamp = 'zu_pt/base_rpc/rpc_base.getTimestamp';
