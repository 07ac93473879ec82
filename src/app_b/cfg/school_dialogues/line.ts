import { I32, json, Str } from 'zu_utils/serialization/record';

/**
 * Fields of a line of dialogue. Lines with `tid`s in the same thousand, such as 101000 to 101999, form a group. `event`
 * names what the tutorial does when the player moves on; "goto" continues with another line.
 */
export const line = { tid: I32, mood: Str, content: Str, underline: json<unknown>(), event: Str };
