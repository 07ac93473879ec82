/*
 * Defines two nested records: a `GiCfg` holds a list of `Cfg` entries, in which only `appid` is
 * optional.
 */
import { arr, Bool, option, record, Str } from 'zu_utils/serialization/record';

export const Cfg = record(
    'zu_pt/db/gi_listen_cfg.Cfg',
    {},
    { table: Str, values: arr(Str), is_last: Bool, appid: option(Str) },
);
export type Cfg = InstanceType<typeof Cfg>;

export const GiCfg = record('zu_pt/db/gi_listen_cfg.GiCfg', {}, { app_id: Str, bi_ser: Str, listen: arr(Cfg) });
export type GiCfg = InstanceType<typeof GiCfg>;
