import { arr, Bool, bytes, map, record, U32, Usize } from 'zu_utils/serialization/record';

const stored = { primary: 'rid', db: 'logfile', dbMonitor: 'true' } as const;
const inMemory = { primary: 'rid', db: 'memory', dbMonitor: 'true' } as const;

export const ActivedZoonDb = record('app_a/struct/db_role.ActivedZoonDb', stored, {
    rid: U32,
    currentId: U32,
    lock: arr(U32),
});
export type ActivedZoonDb = InstanceType<typeof ActivedZoonDb>;

export const ProcessInfo = record(
    'app_a/struct/db_role.ProcessInfo',
    {},
    {
        realityTime: Usize,
        currentMoney: U32,
        currentFrame: Usize,
    },
);
export type ProcessInfo = InstanceType<typeof ProcessInfo>;

/** Log of the commands since the last snapshot, up to the frame `saveFram`. */
export const CmdsList = record(
    'app_a/struct/db_role.CmdsList',
    {},
    {
        saveTime: Usize.default(0),
        saveFram: Usize.default(0),
        count: U32.default(0),
        data: bytes.default(),
    },
);
export type CmdsList = InstanceType<typeof CmdsList>;

export const ProcessDb = record('app_a/struct/db_role.ProcessDb', stored, {
    rid: U32,
    data: map(U32, ProcessInfo),
});
export type ProcessDb = InstanceType<typeof ProcessDb>;

export const SeedDb = record('app_a/struct/db_role.SeedDb', stored, { rid: U32, seed: U32 });
export type SeedDb = InstanceType<typeof SeedDb>;

export const CmdDb = record('app_a/struct/db_role.CmdDb', stored, { rid: U32, cmds: CmdsList });
export type CmdDb = InstanceType<typeof CmdDb>;

export const SemesterSnapshotKey = record(
    'app_a/struct/db_role.SemesterSnapshotKey',
    {},
    {
        rid: U32,
        semester: U32,
    },
);
export type SemesterSnapshotKey = InstanceType<typeof SemesterSnapshotKey>;

export const SemesterSnapshotDb = record(
    'app_a/struct/db_role.SemesterSnapshotDb',
    { primary: 'key', db: 'logfile', dbMonitor: 'true' },
    { key: SemesterSnapshotKey, cmds: CmdsList, semesterTime: Usize, semesterData: bytes },
);
export type SemesterSnapshotDb = InstanceType<typeof SemesterSnapshotDb>;

export const TempCmdDb = record('app_a/struct/db_role.TempCmdDb', inMemory, { rid: U32, cmds: CmdsList });
export type TempCmdDb = InstanceType<typeof TempCmdDb>;

export const SnapshotFlagDb = record('app_a/struct/db_role.SnapshotFlagDb', inMemory, { rid: U32, finish: Bool });
export type SnapshotFlagDb = InstanceType<typeof SnapshotFlagDb>;

export const NewSemesterNum = record('app_a/struct/db_role.NewSemesterNum', stored, {
    rid: U32,
    semester: U32.default(0),
});
export type NewSemesterNum = InstanceType<typeof NewSemesterNum>;
