export const proofreadServerTime = 'app_a/login/server/login.proofreadServerTime';
export const login = 'app_a/login/server/login.login';
export const getRoleInfo = 'app_a/login/server/login.getRoleInfo';
export const close_connect = 'app_a/login/server/login.close_connect';
