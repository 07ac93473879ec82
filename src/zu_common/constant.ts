/** Name ("ware") of the database with the client's copy of the server's tables. */
export const WARE_NAME = 'logfile';
export const WARE_NAME_LOG_FILE = 'logfile';
/** Name of the database with the configuration tables. */
export const MEMORY_NAME = 'memory';

/** Key of the seed in a `PSession`. */
export const SEED = 'seed';
/** Key of the role's id in a `PSession`. */
export const ROLE_ID = 'rid';

export const PLUGIN_NAME = {
    MQTT_MGR: 'mqtt_client_mgr',
    PROXY_SERVER: 'proxy_server',
    NET_STATUES: 'net_status',
    ECS: 'ecs_system',
    PAGE_TRACE: 'page_trace',
} as const;
