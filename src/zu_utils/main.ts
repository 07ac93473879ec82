import 'zu_utils/serialization/string_wrapper';
import { init } from 'zu_utils/res/res_load';
import { registerCfgHandler } from 'zu_utils/util/cfg_parse';

/** Starts the package: files of the configuration and resources can be taken in from here on. */
export function init_zu_utils() {
    registerCfgHandler();
    init();
}
