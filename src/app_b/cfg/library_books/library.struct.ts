import { json, record, Str, U32 } from 'zu_utils/serialization/record';

export const library_booksCfg = record(
    'app_b/cfg/library_books/library.library_booksCfg',
    { db: 'memory', primary: 'id' },
    {
        id: U32,
        name: Str,
        icon: Str,
        skill: Str,
        discipline: Str,
        student_skill: U32,
        open_way: json<number[]>(),
        shelf_level: U32,
        semester_number: U32,
        competition_level: Str,
        collect_price: U32,
        borrow_price: U32,
        return_price: U32,
        conversion_price: U32,
    },
);
export type library_booksCfg = InstanceType<typeof library_booksCfg>;
