import { gameFrame } from '../../render/frame';
import { Env } from '../../util/env';
import { nothing } from '../silent';

export { ConfirmType } from '../util/enum';

type Attributes = Record<string, unknown> & { type?: string };
type Listener = (event: { value: string }) => void;

interface Field {
    element: HTMLInputElement | HTMLTextAreaElement;
    inputs: Listener[];
    completes: Listener[];
}

interface Request {
    attribute?: Attributes;
    defaultValue?: string;
    maxLength?: number;
    multiple?: boolean;
    confirmHold?: boolean;
}

interface Callbacks {
    success?: (value?: string) => void;
    fail?: () => void;
    complete?: (value?: string) => void;
}

const hiddenTop = '-1000px';
const fields = new Map<string | undefined, Field>();
let current: Field | undefined;

const end = (field: Field) => {
    field.inputs = [];
    field.completes = [];
    field.element.style.display = 'none';
    field.element.style.top = hiddenTop;
    current = undefined;
};

const MULTILINE = 'textarea';

const createField = (kind?: string): Field => {
    const element = document.createElement(kind === MULTILINE ? MULTILINE : 'input');
    const field: Field = { element, inputs: [], completes: [] };
    Object.assign(element.style, { position: 'absolute', left: '0', width: '100%', boxSizing: 'border-box' });
    element.addEventListener('input', () => {
        for (const listener of field.inputs) listener({ value: element.value });
    });
    element.addEventListener('blur', () => {
        if (current !== field) return;
        const listeners = field.completes;
        end(field);
        for (const listener of listeners) listener({ value: element.value });
    });
    gameFrame().append(element);
    return field;
};

const focus = ({ element }: Field) => element.focus({ preventScroll: true });

/**
 * Removes the focus and sets it again when a finger is lifted: phones show their keyboard only then, and not for an
 * element that already has the focus.
 */
const openKeyboard = (field: Field) => {
    if (current !== field) return;
    current = undefined; // This blur must not notify listeners.
    field.element.blur();
    current = field;
    focus(field);
};

/** Opens an input element of the page, into which the player types for the text field that the game draws. */
export const show = ({ attribute = {}, defaultValue, multiple }: Request) => {
    const { type, ...others } = attribute;
    const kind = multiple ? MULTILINE : type;
    const field = fields.get(kind) ?? createField(kind);
    fields.set(kind, field);
    current = field;
    const { element } = field;
    element.removeAttribute('maxlength'); // Set by the previous text field.
    Object.assign(element, others, multiple || !type ? undefined : { type });
    const isPhone = Env.get('device')?.type !== 'pc';
    const isShown = Env.get('showInputBox') === true && isPhone;
    Object.assign(element.style, { display: 'block', top: isShown ? '0' : hiddenTop });
    if (defaultValue !== undefined) element.value = defaultValue;
    focus(field);
    // The page keeps its height while the keyboard of a phone covers a part of it.
    document.body.style.height = `${innerHeight}px`;
    if (isPhone) addEventListener('pointerup', () => openKeyboard(field), { once: true, capture: true });
};

export const hide = ({ success, fail }: Callbacks = {}) => {
    if (!current) return fail?.();
    const { element } = current;
    end(current);
    element.blur();
    success?.();
};

export const update = ({ value, success, complete }: Callbacks & { value: string }) => {
    if (!current) return;
    current.element.value = value;
    success?.(value);
    complete?.(value);
};

export const onInput = (listener: Listener) => {
    current?.inputs.push(listener);
};

export const onComplete = (listener: Listener) => {
    current?.completes.push(listener);
};

export const onConfirm = nothing;
