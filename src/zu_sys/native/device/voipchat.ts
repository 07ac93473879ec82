/*
 * Fills the voice chat's exports with shared silent functions: `never` for the operations,
 * `nothing` for adding and removing listeners.
 */
import { never, nothing } from '../silent';

export const login = never;
export const logout = never;
export const joinVideoRoom = never;
export const join = never;
export const exit = never;
export const updateMuteConfig = never;
export const registerMembersChanged = nothing;
export const unregisterMembersChanged = nothing;
export const registerSpeakersChanged = nothing;
export const unregisterSpeakersChanged = nothing;
