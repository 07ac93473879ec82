import { record, Str, U32 } from 'zu_utils/serialization/record';

export const find_model = record(
    'app_b/cfg/findItem/find_item.find_model',
    { db: 'memory', primary: 'id' },
    { id: U32, name: Str, psdName: Str, modelName: Str, desc: Str, interact: Str },
);
export type find_model = InstanceType<typeof find_model>;

/** Names of the two places where a lost item can lie. */
export function getItemLoc(): string[] {
    return ['school01$eventPoint$find02', 'school01$eventPoint$find03'];
}

export const SUCCESS_GOLD = 300;
export const SUCCESS_ENERGY = 1;
export const FAIL_GOLD = 0;
export const FAIL_ENERGY = 0;
