import type { WindowsHost } from 'zu_sys/host/windows';
import { Listeners } from '../listeners';

export { ConfirmType } from '../util/enum';

interface Typed {
    value: string;
}

interface Request {
    defaultValue?: string;
    multiple?: boolean;
}

interface Callbacks {
    value?: string;
    success?: (value?: string) => void;
    fail?: () => void;
    complete?: (value?: string) => void;
}

const host = globalThis as unknown as WindowsHost;

/** Code points of the typed text, so that a simple emoji counts as one character. */
let text: string[] = [];
let caret = 0;
let isMultiple = false;
let isOpen = false;
let typed = new Listeners<[Typed]>();
let completed = new Listeners<[Typed]>();

const setText = (value = '') => {
    text = [...value];
    caret = text.length;
};

const moveTo = (place: number) => {
    caret = Math.min(Math.max(place, 0), text.length);
};

const insert = (value: string) => {
    const characters = [...value];
    text.splice(caret, 0, ...characters);
    caret += characters.length;
};

const newLine = () => {
    if (isMultiple) insert('\n');
};

const edits = new Map([
    ['\b', () => caret && text.splice(--caret, 1)],
    ['\u007F', () => text.splice(caret, 1)],
    ['\t', () => {}],
    ['\r', newLine],
    ['\n', newLine],
]);

const onTyped = ({ value }: Typed) => {
    const edit = edits.get(value);
    if (edit) edit();
    else insert(value);
    typed.notify({ value: text.join('') });
};

const end = () => {
    host.offKeyboardInput(onTyped);
    host.offKeyDown(onKey);
    isOpen = false;
    typed = new Listeners();
    completed = new Listeners();
    setText();
};

const keys: Record<string, () => void> = {
    ArrowLeft: () => moveTo(caret - 1),
    ArrowRight: () => moveTo(caret + 1),
    Enter() {
        if (isMultiple) return;
        const [value, listeners] = [text.join(''), completed];
        end();
        listeners.notify({ value });
    },
};

const onKey = ({ key }: { key: string }) => keys[key]?.();

/** Edits the text here, since this host has no text field of its own. */
export const show = ({ defaultValue, multiple = false }: Request) => {
    setText(defaultValue);
    isMultiple = multiple;
    if (isOpen) return;
    isOpen = true;
    host.onKeyboardInput(onTyped);
    host.onKeyDown(onKey);
};

export const hide = ({ success, fail }: Callbacks = {}) => {
    if (!isOpen) return fail?.();
    end();
    success?.();
};

export const update = ({ value, success, complete }: Callbacks) => {
    if (!isOpen) return;
    setText(value);
    success?.(value);
    complete?.(value);
};

export const onInput = (listener: (event: Typed) => void) => typed.add(listener);
export const onComplete = (listener: (event: Typed) => void) => completed.add(listener);
