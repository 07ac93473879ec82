import { NativeHook } from './nativehook.app';
import { service } from './service.app';

const { FuntionParameString: S } = NativeHook;

const nothing = () => {};

/** Removes receipts from the app's list. Only for receipts that the game's server already has. */
class ApplePay {
    constructor(readonly uniqueID?: number) {}

    delete(receipt: unknown) {
        if (this.uniqueID === undefined) return console.warn('Pay 未初始化');
        NativeHook.call('Pay', 'payDelete', this.uniqueID, { success: nothing, fail: nothing }, [receipt]);
    }
}

export const Pay = service('Pay', { pay: [S, S], checkLocalReceipt: [] }, {});

const { pay, checkLocalReceipt } = Pay;

type Success = Parameters<typeof checkLocalReceipt>[0];
type Fail = Parameters<typeof checkLocalReceipt>[1];

/**
 * Adds `ApplePay` to the answer: purchases in the phone's store have a receipt, which must be removed from the app's
 * list after use.
 */
const withReceipt =
    (success: Success, fail: Fail): Success =>
    (answer, ...more) => {
        if (typeof answer !== 'object' || answer === null) return fail?.('the app gave no receipt');
        success?.(Object.assign(answer, { ApplePay: new ApplePay(Pay.uniqueID) }), ...more);
    };

Pay.pay = (platform, order, success, fail) =>
    pay(platform, order, platform === 'apple' ? withReceipt(success, fail) : success, fail);
Pay.checkLocalReceipt = (success, fail) => checkLocalReceipt(withReceipt(success, fail), fail);
