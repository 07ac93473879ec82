import { I32, json, Str } from 'zu_utils/serialization/record';

/**
 * Fields of a line of dialogue. Lines whose `tid` has the same number of thousands form a group. `event` names what the
 * tutorial does when the player moves on; "goto" continues with another line.
 */
export const line = { tid: I32, mood: Str, content: Str, underline: json<unknown>(), event: Str };
