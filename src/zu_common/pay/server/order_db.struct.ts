import { record, Str, Usize } from 'zu_utils/serialization/record';

export const OrderTab = record(
    'zu_common/pay/server/order_db.OrderTab',
    {},
    {
        order_no: Str,
        uuid: Str,
        app: Str,
        channel: Str,
        amount: Usize,
        currency: Str,
        subject: Str,
        body: Str,
        extra: Str,
        note: Str,
        create_time: Usize,
        pay_time: Usize,
        state: Str,
    },
);
export type OrderTab = InstanceType<typeof OrderTab>;
