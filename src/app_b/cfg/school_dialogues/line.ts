import { I32, json, Str } from 'zu_utils/serialization/record';

/**
 * Fields of a line of dialogue. Lines with `tid`s in the same thousand, such as 101000 to 101999, form a group. `event`
 * names what the guide does when the player moves on; "goto101005" continues with the line after 101005.
 */
export const line = { tid: I32, mood: Str, content: Str, underline: json<unknown>(), event: Str };
