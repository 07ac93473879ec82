/*
 * Sends analytics reports to the app's UpLoad service, each as one JSON string for a named
 * channel. `senders` turns tables of field names into functions with positional arguments. For
 * example, `talkingData_on_use('gem', 2)` sends `{upload_type: 'on_use', item: 'gem', item_number:
 * 2}` to the channel `talkingdata`.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

const upload = methodWithReply(Native.UpLoad, 'upload');
const send = (channel: string) => (report: object) => upload(channel, JSON.stringify(report));

type Reports = Record<string, readonly string[]>;
/**
 * Maps a list of field names to a tuple of equal length, so a call with too few or too many values
 * doesn't compile.
 */
type ValuesOf<Fields extends readonly string[]> = { -readonly [I in keyof Fields]: unknown };
/**
 * Derives the function names from the table: prefix `tapdb` and key `charge` give `tapdb_charge`.
 * Renaming a key therefore renames the function and changes the `upload_type` that is sent.
 */
type Senders<Prefix extends string, R extends Reports> = {
    [Type in keyof R & string as `${Prefix}_${Type}`]: (...values: ValuesOf<R[Type]>) => Promise<unknown>;
};

/**
 * Returns functions that send their arguments under the field names in `reports`, together with the type of the report.
 */
const senders = <Prefix extends string, const R extends Reports>(prefix: Prefix, reports: R) =>
    Object.fromEntries(
        Object.entries(reports).map(([upload_type, fields]) => [
            `${prefix}_${upload_type}`,
            (...values: unknown[]) =>
                send(prefix.toLowerCase())({
                    upload_type,
                    ...Object.fromEntries(fields.map((field, i) => [field, values[i]])),
                }),
        ]),
    ) as Senders<Prefix, R>;

/** Analytics. */
export const Upload = {
    ...senders('tapdb', {
        user: ['user'],
        name: ['name'],
        level: ['level'],
        server: ['server'],
        charge: ['amount', 'order_id', 'product', 'currency_type', 'payment'],
        event: ['event_code', 'properties'],
        clear_user: [],
    }),
    ...senders('talkingData', {
        user: ['user'],
        type: ['type'],
        name: ['name'],
        level: ['level'],
        sex: ['sex'],
        age: ['age'],
        server: ['server'],
        on_charge_success: ['order_id'],
        on_reward: ['currency_amount', 'reason'],
        on_purchase: ['item', 'item_number', 'price_in_virtual_currency'],
        on_use: ['item', 'item_number'],
        on_begin: ['mission_id'],
        on_completed: ['mission_id'],
        on_failed: ['mission_id', 'cause'],
    }),
    // Takes a whole object instead of positional values. Its fields are spread last, so an
    // `upload_type` in `order` would replace the one given here.
    talkingData_on_charge_request: (order: object) =>
        send('talkingdata')({ upload_type: 'on_charge_request', ...order }),
    quicksdk: send('quicksdk'),
    yc: send('yc'),
    myUpload: send('my'),
};
