import { json, record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

/** Fields at the end of all candidate tables. `skill` holds ids of the skill table. */
const offer = {
    image: Str,
    starLevel: U32,
    needMoney: U32,
    pay: U32,
    skill: json<number[]>(),
    des: Str,
    weight: U32,
    adWeight: U32,
};

export const subjectCfg = record('app_b/cfg/subject/subject.subjectCfg', notes, {
    id: U32,
    order: U32,
    name: Str,
    know: U32,
    admin: U32,
    knowAdd: U32,
    adminAdd: U32,
    ...offer,
});
export type subjectCfg = InstanceType<typeof subjectCfg>;

export const financeCfg = record('app_b/cfg/subject/subject.financeCfg', notes, {
    id: U32,
    order: U32,
    name: Str,
    registrationTime: U32,
    ...offer,
});
export type financeCfg = InstanceType<typeof financeCfg>;

export const cookCfg = record('app_b/cfg/subject/subject.cookCfg', notes, {
    id: U32,
    order: U32,
    name: Str,
    cookingTime: U32,
    ...offer,
});
export type cookCfg = InstanceType<typeof cookCfg>;
