import { json, record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

export const CHAT_MIN_SEPARATE = 5;
export const CHAT_MAX_SEPARATE = 10;

/** Time in which a chat line moves by the width of the screen, in seconds. */
export const ANIM_DURATION = 5;

export const ChatCfg = record('app_b/cfg/chat/chat.ChatCfg', notes, { id: U32, state: Str, des: json<unknown>() });
export type ChatCfg = InstanceType<typeof ChatCfg>;

export const ChatBehaviorCfg = record('app_b/cfg/chat/chat.ChatBehaviorCfg', notes, {
    id: U32,
    state: U32,
    des: json<unknown>(),
});
export type ChatBehaviorCfg = InstanceType<typeof ChatBehaviorCfg>;
