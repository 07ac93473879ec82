import { Native } from 'zu_sys/native_impl/core/index.app';
import { NativeHook } from 'zu_sys/native_impl/core/nativehook.app';
import { ask } from 'zu_sys/native_impl/util/facade.app';

const { Pay: Service } = Native;
const nothing = () => {};

/** Takes a receipt off the app's list once the game's server has it. */
class ApplePay {
    readonly uniqueID = Service.uniqueID;

    delete(receipt: unknown) {
        if (this.uniqueID === undefined) return console.warn('Pay 未初始化');
        NativeHook.call('Pay', 'payDelete', this.uniqueID, { success: nothing, fail: nothing }, [receipt]);
    }
}

const withReceipt = (answer: unknown) => {
    if (typeof answer !== 'object' || answer === null) throw new Error('the app gave no receipt');
    return { ...answer, ApplePay: new ApplePay() };
};

const pay = ask(Service, 'pay');
const order = (platform: string) => (record: object) => pay(platform, JSON.stringify(record));
const buy = ask(Service, 'pay', withReceipt);

/** Payments. An answer says what the app was told: goods are given by the game's server alone. */
export const Pay = {
    zfb: order('zfb'),
    wx: order('wx'),
    quicksdk: order('quicksdk'),
    yc: order('yc'),
    my: order('my'),
    apple: (product: string) => buy('apple', product),
    checkLocalReceipt: ask(Service, 'checkLocalReceipt', withReceipt),
};
