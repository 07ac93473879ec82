import { record, Str, U32 } from 'zu_utils/serialization/record';

/** Message for the player about an error code of the game server. */
export const ErrorMessageCfg = record(
    'app_a/cfg/errMsgs/error_message.ErrorMessageCfg',
    { db: 'memory', primary: 'id' },
    { id: U32, errorCode: U32, message: Str },
);
export type ErrorMessageCfg = InstanceType<typeof ErrorMessageCfg>;
