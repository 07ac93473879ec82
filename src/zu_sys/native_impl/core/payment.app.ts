import { NativeHook } from './nativehook.app';
import { service } from './service.app';

const { FuntionParameString: S } = NativeHook;

const nothing = () => {};

/** Takes a receipt off the app's list once the game's server has it. */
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

/** What the shop of the phone sold comes with a receipt, which has to be handed on and then taken off the list. */
const withReceipt =
    (success: Success, fail: Fail): Success =>
    (answer, ...more) => {
        if (typeof answer !== 'object' || answer === null) return fail?.('the app gave no receipt');
        success?.(Object.assign(answer, { ApplePay: new ApplePay(Pay.uniqueID) }), ...more);
    };

Pay.pay = (platform, order, success, fail) =>
    pay(platform, order, platform === 'apple' ? withReceipt(success, fail) : success, fail);
Pay.checkLocalReceipt = (success, fail) => checkLocalReceipt(withReceipt(success, fail), fail);
