import { Bool, record, Str, U32 } from 'zu_utils/serialization/record';

/** Cards of the internet café's game. Its rules depend on the order of the cards within a type. */
export const InternetBarCfg = record(
    'app_b/cfg/internetBar/internet.InternetBarCfg',
    { db: 'memory', primary: 'id' },
    {
        id: U32,
        cType: U32,
        aggressivity: U32,
        blood: U32,
        equip: Str,
        func: Str,
        name: Str,
        des: Str,
        image: Str,
        rounds: U32,
        minRounds: U32,
        isBlockMove: Bool,
    },
);
export type InternetBarCfg = InstanceType<typeof InternetBarCfg>;
