import { CDB } from 'zu_utils/db/client';
import { Mgr } from 'zu_utils/db/mgr_impl';
import { EnumInfo, EnumType, StructInfo, TabMeta, Type } from 'zu_utils/serialization/sinfo';
import { structMgr } from 'zu_utils/serialization/struct_mgr';

export enum DbType {
    File = 1,
    Memory = 2,
}

const WARES = ['memory', 'logfile'];

/**
 * Registers one database under all the given names. Creates a table for each record type that has the note `dbMonitor`
 * and whose note `db` is one of the `WARES`.
 */
export const init = (list: { name: string }[], mgr = new Mgr()): Mgr => {
    const db = new CDB();
    for (const { name } of list) mgr.register(name, db);
    structMgr.onRegister(({ info }) => {
        const ware = info.notes?.get('db');
        if (!ware || !info.notes?.get('dbMonitor') || !WARES.includes(ware)) return;
        mgr.write_sync((tr) => tr.alter_sync(ware, info.name, new TabMeta(keyType(info), valueType(info))));
    });
    return mgr;
};

const keyType = (info: StructInfo | EnumInfo): EnumType => {
    const primary = info.notes?.get('primary');
    const field = info instanceof StructInfo && info.fields.find(({ name }) => name === primary);
    return field ? field.ftype : new EnumType(Type.Usize);
};

const valueType = (info: StructInfo | EnumInfo): EnumType => {
    if (info instanceof StructInfo) return new EnumType(Type.Struct, info);
    if (info instanceof EnumInfo) return new EnumType(Type.Enum, info);
    throw new Error(`${info} neither StructInfo nor EnumInfo`);
};
