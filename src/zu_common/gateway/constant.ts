/** Names of the observables of `MqttClientMgr`. */
export const NET_EVENT = {
    connect: 'onSuccessObservable',
    disconnect: 'onConLoseObservable',
} as const;

export const NET_STATUS = {
    WEAK: '1',
    DISCONNECT: '2',
    RECONNECTING: '3',
    RECONNECT_TIMEOUT: '4',
    GOOD: '5',
    OFFLINE: '6',
    FAIL: '7',
    CONNECT_FAIL: '8',
    DO_RELOGIN: '9',
    PING: '10',
    AUTH: '11',
    LINE_ING: '12',
    LINE_OVER: '13',
    LINE_QUEUE: '14',
} as const;
export type NetStatus = (typeof NET_STATUS)[keyof typeof NET_STATUS];

/** Kind of version counter: pushes from the server. */
export const DB_VERSION = 'DB_Version';
/** Kind of version counter: local changes. */
export const CDB_VERSION = 'CDB_Version';

export const OFFLINE_RPC_LIST = 'offline_rpc_list';
