import { type Entry, encodeClasses } from 'engine/gui/shared/classes';
import { props, type Values } from 'engine/gui/shared/props';
import { type Change, type StyleCommand, styleCommands } from './gui_style';
import { type StyleProperty, StyleState, type StyleTarget, setters } from './style_setters';
import { Tools } from './tools';

/** Style texts by property name, in camel case: { fontSize: '34px' }. */
export type StyleTexts = Record<string, string>;

/** Collects the property changes that a style would send to the GUI engine. */
class Recorder extends StyleState implements StyleTarget {
    readonly isText = true;
    changes = new Map<string, Values>();

    send(command: StyleCommand, ...args: unknown[]) {
        const change = styleCommands[command] as (args: never, now: (name: string) => Values) => Change[];
        const now = (name: string) => this.changes.get(name) ?? props[name].init;
        for (const [name, values] of change(args as never, now)) this.changes.set(name, values);
    }
}

function record(texts: StyleTexts): Entry[] {
    const recorder = new Recorder();
    for (const [name, text] of Object.entries(texts)) {
        if (!Object.hasOwn(setters, name)) throw new Error(`no class can set ${name}`);
        const set = setters[name as StyleProperty] as (to: StyleTarget, value: unknown) => void;
        set(recorder, Tools.analy(name, text));
    }
    return [...recorder.changes];
}

/** Encodes a class sheet from class ids and their styles. */
export const encodeClassSheet = (classes: Iterable<readonly [id: number, texts: StyleTexts]>): Uint8Array =>
    encodeClasses(new Map([...classes].map(([id, texts]) => [id, record(texts)])));

/** Encodes a default style. */
export const encodeStyle = (texts: StyleTexts): Uint8Array => encodeClassSheet([[0, texts]]);
