/*
 * Plays the wrapper app in tests by stubbing the globals that `NativeHook` uses. Messages from
 * either channel end in `take`, which records them and answers through the page's
 * `handle_native_message`. `NativeHook.init` must have defined that function. Answers arrive
 * synchronously, while the page is still inside its call, so `answers` and `failures` must be
 * filled beforehand.
 */
import { vi } from 'vitest';

export interface Message {
    call: string;
    /**
     * 0 or the id of an object that `init` created.
     */
    objectId: number;
    /**
     * -1 if the page passed no callbacks.
     */
    callbackId: number;
    args: unknown[];
}

/**
 * Fixed values, or a function that computes them from the call's arguments.
 */
type Answer = unknown[] | ((...args: unknown[]) => unknown[]);

/** Fake wrapper app: creates objects, receives the page's messages, and answers them. */
export class FakeApp {
    readonly sent: Message[] = [];
    /** Successful answers by "Class.method". `init` needs no entry. */
    readonly answers: Record<string, Answer> = {};
    /** Reasons of failure by "Class.method". */
    readonly failures: Record<string, string> = {};
    private objects = 0;

    constructor(
        readonly mark: 'ZU_ANDROID' | 'ZU_IOS' = 'ZU_ANDROID',
        view: 'ZU_WEBVIEW' | 'ZU_NATIVE' = 'ZU_WEBVIEW',
    ) {
        // `NativeHook` picks its channel by this mark and keeps the choice, so testing the other
        // mark needs freshly loaded modules.
        vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 (Mobile) ${mark} ${view}` });
        vi.stubGlobal('JSBridge', {
            postMessage: (name: string, method: string, objectId: number, callbackId: number, args: string) =>
                this.take(name, method, objectId, callbackId, JSON.parse(args)),
        });
        // This channel carries the arguments as separate elements after the four leading ones, not
        // as JSON text.
        const postMessage = ([name, method, objectId, callbackId, ...args]: [string, string, number, number]) =>
            this.take(name, method, objectId, callbackId, args);
        vi.stubGlobal('webkit', { messageHandlers: { Native: { postMessage } } });
    }

    /** Received calls, without those that open services. */
    get calls() {
        // Each entry has the form `['Vibrate.play', 20]`.
        return this.sent.filter(({ call }) => !call.endsWith('.init')).map(({ call, args }) => [call, ...args]);
    }

    last(call: string) {
        return this.sent.filter((message) => message.call === call).at(-1)!;
    }

    answer(callbackId: number, code: number, payload: string) {
        const page = globalThis as unknown as { handle_native_message(id: number, code: number, text: string): void };
        page.handle_native_message(callbackId, code, payload);
    }

    /** Sends an event, or the answer to the last call of the method. */
    emit(call: string, ...values: unknown[]) {
        // Needs an earlier call of the method, since its callback id is the address of the answer.
        this.answer(this.last(call).callbackId, 0, JSON.stringify(values));
    }

    private take(className: string, method: string, objectId: number, callbackId: number, args: unknown[]) {
        const call = `${className}.${method}`;
        // Must precede the answer, because `emit` looks up the message in `sent`.
        this.sent.push({ call, objectId, callbackId, args });
        const failure = this.failures[call];
        // A failure wins over an entry in `answers`.
        if (failure) return this.answer(callbackId, 1, failure);
        // Object ids count from 1 across all classes.
        const answer = method === 'init' ? [++this.objects] : this.answers[call];
        // Without an entry the call stays open, and the test can answer it later with `emit`.
        if (answer) this.emit(call, ...(typeof answer === 'function' ? answer(...args) : answer));
    }
}
