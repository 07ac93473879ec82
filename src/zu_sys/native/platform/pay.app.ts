import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

const { Pay: Service } = Native;

const pay = methodWithReply(Service, 'pay');
const order = (platform: string) => (record: object) => pay(platform, JSON.stringify(record));

/** Payments. The app's answer is no proof of a payment: only the game's server may deliver purchased goods. */
export const Pay = {
    zfb: order('zfb'),
    wx: order('wx'),
    quicksdk: order('quicksdk'),
    yc: order('yc'),
    my: order('my'),
    apple: (product: string) => pay('apple', product),
    checkLocalReceipt: methodWithReply(Service, 'checkLocalReceipt'),
};
