import { I32, json, Str } from 'zu_utils/serialization/record';

/**
 * The fields of a spoken line. Lines belong to the group of their thousand; `event` names what the tutorial does
 * when the player moves on, or "goto" and the line to go on with.
 */
export const line = { tid: I32, mood: Str, content: Str, underline: json<unknown>(), event: Str };
