/*
 * Defines the stored records for rooms, their attributes and their tags. `TagIndexDb` lists rooms
 * under a tag and `RoomIndexDb` lists tags under a room, so the two have to be changed together to
 * stay consistent.
 */
import { arr, record, Str, U8, U32, Usize } from 'zu_utils/serialization/record';
import { variants } from 'zu_utils/serialization/variants';

export const RoomInfoDb = record(
    'zu_common/auto_match/server/auto_match_db.RoomInfoDb',
    { primary: 'room_id', db: 'logfile', dbMonitor: 'true' },
    { room_id: Str, name: Str, owner: Str, count: U32, users: arr(Str), create_time: Usize, ext: Str, state: U8 },
);
/**
 * Type and record class share a name, so one import serves for both.
 */
export type RoomInfoDb = InstanceType<typeof RoomInfoDb>;

export const IpAttrData = record('zu_common/auto_match/server/auto_match_db.IpAttrData', {}, { uid: Str, addr: Str });
export type IpAttrData = InstanceType<typeof IpAttrData>;

export enum RoomAttrEnum_Enum {
    IP = 1,
}

/**
 * A value of this type is one of the listed cases; `IP` carries an `IpAttrData`.
 */
export const RoomAttrEnum = variants('zu_common/auto_match/server/auto_match_db.RoomAttrEnum', { IP: IpAttrData });
export type RoomAttrEnum = InstanceType<typeof RoomAttrEnum>;

export const RoomAttrDb = record(
    'zu_common/auto_match/server/auto_match_db.RoomAttrDb',
    { primary: 'key', db: 'logfile', dbMonitor: 'true' },
    { key: Str, data: arr(RoomAttrEnum) },
);
export type RoomAttrDb = InstanceType<typeof RoomAttrDb>;

/**
 * Lives in the `memory` database, unlike the other tables here, which use `logfile`.
 */
export const TagIndexDb = record(
    'zu_common/auto_match/server/auto_match_db.TagIndexDb',
    { primary: 'tag', db: 'memory', dbMonitor: 'true' },
    { tag: Str, rooms: arr(Str) },
);
export type TagIndexDb = InstanceType<typeof TagIndexDb>;

export const RoomIndexDb = record(
    'zu_common/auto_match/server/auto_match_db.RoomIndexDb',
    { primary: 'room_id', db: 'logfile', dbMonitor: 'true' },
    { room_id: Str, tags: arr(Str) },
);
export type RoomIndexDb = InstanceType<typeof RoomIndexDb>;
