import { readRow } from 'zu_common/gateway/util';
import { ZUSYS } from 'zu_sys/index';
import type { Mgr } from 'zu_utils/db/mgr_impl';
import type { Client } from 'zu_utils/net/mqtt_c';
import { create, type RpcClient, type RpcOption } from './rpc';
import { init, updateCDB } from './version_db';

const MODULE = 'zu_common/gate_way/index';

/** Makes remote calls, and stores the table rows that the server sends. The caller manages the connection. */
export class GateWay {
    mqttClient!: Client;
    rpc!: ReturnType<typeof create>[0];
    rpcClient!: RpcClient;

    init(dbMgr: Mgr, userId: string, mqttClient: Client, rpcCfg: Partial<RpcOption> = {}): void {
        this.mqttClient = mqttClient;
        [this.rpc, this.rpcClient] = create(mqttClient, { isActive: true, ...rpcCfg, userId, dbMgr });
        init(dbMgr);
        mqttClient.onMessage((topic, body) => {
            if (topic !== '$r') takeRow(topic, body);
        });
    }
}

const takeRow = (topic: string, body: Uint8Array): void => {
    try {
        updateCDB(readRow(body));
    } catch (error) {
        if (!ZUSYS.Log.cc.warn(MODULE)) return;
        ZUSYS.Log.log(`deserialization, mqtt fail, topic: ${topic}, error: ${(error as Error).message}`);
    }
};
