/*
 * Defines serializable records by a type name and a map of fields; each export is both the record
 * class and, under the same name, its instance type.
 */
import { record, Str, Usize } from 'zu_utils/serialization/record';

/** Generic result of a remote call: a number. */
export const OK_I = record('zu_utils/net/rpc_r.OK_I', {}, { value: Usize });
export type OK_I = InstanceType<typeof OK_I>;

export const OK_S = record('zu_utils/net/rpc_r.OK_S', {}, { value: Str });
export type OK_S = InstanceType<typeof OK_S>;

export const Req = record('zu_utils/net/rpc_r.Req', {}, { path: Str });
export type Req = InstanceType<typeof Req>;

/**
 * Hides the global `Error` in this module.
 */
export const Error = record('zu_utils/net/rpc_r.Error', {}, { code: Usize, info: Str });
export type Error = InstanceType<typeof Error>;

export const Ok = record('zu_utils/net/rpc_r.Ok', {}, {});
export type Ok = InstanceType<typeof Ok>;
