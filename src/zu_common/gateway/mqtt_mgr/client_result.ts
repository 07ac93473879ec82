import { ZUSYS } from 'zu_sys/index';
import { reach } from 'zu_utils/util/reach';

const MODULE = 'zu_common/gateway/mqtt_mgr/client_result';

let messages = new Map<unknown, string>([[101, '金币不足']]);

/** Replaces the messages that belong to the server's result codes. */
export const setErrorMsg = (table: Map<unknown, string>): void => {
    messages = table;
};

/** Shows the player the message that belongs to a result code. Returns false if there is none. */
export const checkResult = (code: unknown): boolean => {
    const message = messages.get(code);
    if (message === undefined) return false;
    reach('zu_gui/main')?.popNew('zu_common-ui-tips-tips', { text: message });
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(`错误：${message}(${code})`);
    return true;
};
