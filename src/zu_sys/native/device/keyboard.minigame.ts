import { Listeners } from '../listeners';

export { ConfirmType } from '../util/enum';

interface Typed {
    value: string;
}

interface Request {
    /** Attributes of the text field that the game draws. The host doesn't need them. */
    attribute?: object;
    defaultValue?: string;
    maxLength?: number;
    multiple?: boolean;
    confirmHold?: boolean;
}

interface Input {
    typed: Listeners<[Typed]>;
    completed: Listeners<[Typed]>;
}

const newInput = (): Input => ({ typed: new Listeners(), completed: new Listeners() });

let isOpen = false;
let input = newInput();

const onTyped = (event: Typed) => input.typed.notify(event);

/** Called when the player confirms the text, when the keyboard is closed, or when the host can't show it. */
const onEnd = (event: Typed) => {
    const { completed } = input;
    wx.offKeyboardInput(onTyped);
    wx.offKeyboardConfirm(onEnd);
    wx.offKeyboardComplete(onEnd);
    isOpen = false;
    input = newInput();
    completed.notify(event);
};

export const show = ({ attribute: _, ...options }: Request) => {
    if (isOpen) return;
    isOpen = true;
    wx.onKeyboardInput(onTyped);
    wx.onKeyboardConfirm(onEnd);
    wx.onKeyboardComplete(onEnd);
    const fail = () => onEnd({ value: options.defaultValue ?? '' });
    wx.showKeyboard({ multiple: false, maxLength: 0, confirmHold: false, ...options, fail });
};

export const hide: typeof wx.hideKeyboard = (options) => wx.hideKeyboard(options);
export const update: typeof wx.updateKeyboard = (options) => wx.updateKeyboard(options);
export const onInput = (listener: (event: Typed) => void) => input.typed.add(listener);
export const onComplete = (listener: (event: Typed) => void) => input.completed.add(listener);
