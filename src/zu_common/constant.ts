/** Names ("wares") of the client's databases: the copy of the server's tables, and the configuration tables. */
export const WARE_NAME = 'logfile';
export const WARE_NAME_LOG_FILE = 'logfile';
export const MEMORY_NAME = 'memory';

/** Keys of the values in a `PSession`. */
export const SEED = 'seed';
export const ROLE_ID = 'rid';

export const PLUGIN_NAME = {
    MQTT_MGR: 'mqtt_client_mgr',
    PROXY_SERVER: 'proxy_server',
    NET_STATUES: 'net_status',
    ECS: 'ecs_system',
    PAGE_TRACE: 'page_trace',
} as const;
