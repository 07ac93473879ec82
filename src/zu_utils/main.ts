import 'zu_utils/serialization/string_wrapper';
import { init } from 'zu_utils/res/res_load';
import { registerCfgHandler } from 'zu_utils/util/cfg_parse';

/** Registers the handlers for configuration files and resources. */
export function init_zu_utils() {
    registerCfgHandler();
    init();
}
