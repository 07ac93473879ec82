import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

const { Pay: Service } = Native;

const pay = methodWithReply(Service, 'pay');
const order = (platform: string) => (record: object) => pay(platform, JSON.stringify(record));

/** Payments. The answer is only what the app was told: purchased goods must come from the game's server. */
export const Pay = {
    zfb: order('zfb'),
    wx: order('wx'),
    quicksdk: order('quicksdk'),
    yc: order('yc'),
    my: order('my'),
    apple: (product: string) => pay('apple', product),
    checkLocalReceipt: methodWithReply(Service, 'checkLocalReceipt'),
};
