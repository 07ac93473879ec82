/** Remote calls that don't belong to the game itself: for the sign-in and the server's time. */
export const getRandom = 'zu_pt/base_rpc/rpc_base.getRandom';
export const getAuthState = 'zu_pt/base_rpc/rpc_base.getAuthState';
export const authLogin = 'zu_pt/base_rpc/rpc_base.authLogin';
export const getTimestamp = 'zu_pt/base_rpc/rpc_base.getTimestamp';
