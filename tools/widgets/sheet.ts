/*
 * Parses a small form of CSS into the declarations of classes and keyframes, without judging
 * properties or values. `parseSheet` blanks the comments and moves one `Reader` through the text
 * from start to end. Each reading method leaves the position behind what it has read, so the calls
 * must follow the grammar: a head up to "{", then declarations through "}". The first mistake
 * throws a `SourceError`, and nothing of the sheet is returned.
 */
import { SourceError } from 'zu_gui/compile/sections';

export interface Declaration {
    /** Name of the property as in the file, such as "font-size". */
    name: string;
    value: string;
    /**
     * Counted from 0; `Problems.add` turns it into a line counted from 1.
     */
    line: number;
}

export interface Sheet {
    classes: Map<string, Declaration[]>;
    /** Declarations by name of the animation and progress from 0 to 1. */
    keyframes: Map<string, { progress: number; declarations: Declaration[] }[]>;
}

/** Replaces comments by blanks, so that everything else keeps its line number. */
const withoutComments = (text: string) =>
    text.replace(/\/\*[\s\S]*?\*\//g, (comment) => comment.replace(/[^\n]/g, ' '));

class Reader {
    private at = 0;

    constructor(private text: string) {}

    private get line() {
        return this.text.slice(0, this.at).split('\n').length - 1;
    }

    fail(message: string): never {
        throw new SourceError(message, this.line);
    }

    skip() {
        // `$` matches at the end, so `search` doesn't return -1, which would move the position
        // back.
        this.at += this.text.slice(this.at).search(/\S|$/);
    }

    /**
     * Reading this moves the position past blanks, so `declarations` takes `line` at the name and
     * not at the blanks before it.
     */
    get isDone() {
        this.skip();
        return this.at >= this.text.length;
    }

    /** Reads up to `sign` and skips it. Returns the text before it. */
    until(sign: string): string {
        this.skip();
        const end = this.text.indexOf(sign, this.at);
        if (end < 0) this.fail(`"${sign}" is missing`);
        const found = this.text.slice(this.at, end).trim();
        // Steps over one character, so `sign` can't be longer.
        this.at = end + 1;
        return found;
    }

    take(sign: string): boolean {
        this.skip();
        if (this.text[this.at] !== sign) return false;
        this.at++;
        return true;
    }

    declarations(): Declaration[] {
        const list: Declaration[] = [];
        while (!this.take('}')) {
            if (this.isDone) this.fail('"}" is missing');
            const { line } = this;
            const rest = this.text.slice(this.at);
            const end = rest.search(/[;}]/);
            const text = end < 0 ? rest : rest.slice(0, end);
            const colon = text.indexOf(':');
            if (colon < 0) this.fail(`a declaration is "name: value;", not "${text.trim()}"`);
            list.push({ name: text.slice(0, colon).trim(), value: text.slice(colon + 1).trim(), line });
            // The position stops at ";" or "}". In "color: red }" it moves 11 characters to the
            // brace, which ends the loop, so the last ";" can be left out.
            this.at += text.length;
            this.take(';');
        }
        return list;
    }
}

const steps: Record<string, number> = { from: 0, to: 1 };

function progressOf(text: string, reader: Reader): number {
    const progress = steps[text] ?? (/^[\d.]+%$/.test(text) ? Number.parseFloat(text) / 100 : Number.NaN);
    // The test is negated so that NaN fails too: "12.5%" gives 0.125, while "120%" gives 1.2 and
    // fails.
    if (!(progress >= 0 && progress <= 1)) reader.fail(`a keyframe stands at 0% to 100%, not at "${text}"`);
    return progress;
}

function readKeyframes(reader: Reader) {
    const frames: { progress: number; declarations: Declaration[] }[] = [];
    while (!reader.take('}')) {
        const places = reader.until('{').split(',');
        const declarations = reader.declarations();
        for (const place of places) frames.push({ progress: progressOf(place.trim(), reader), declarations });
    }
    return frames.sort((a, b) => a.progress - b.progress);
}

/** Reads a style sheet: classes by their name, and keyframes. */
export function parseSheet(text: string): Sheet {
    const reader = new Reader(withoutComments(text));
    const sheet: Sheet = { classes: new Map(), keyframes: new Map() };
    while (!reader.isDone) {
        const head = reader.until('{');
        if (head.startsWith('@keyframes ')) {
            sheet.keyframes.set(head.slice('@keyframes '.length).trim(), readKeyframes(reader));
            continue;
        }
        const names = head.split(',').map((selector) => /^\s*\.([\w-]+)\s*$/.exec(selector)?.[1]);
        if (names.includes(undefined)) reader.fail(`only classes have styles: ".name", not "${head}"`);
        const declarations = reader.declarations();
        for (const name of names as string[]) {
            // Declarations of a repeated class are appended, and `readStyles` keeps the last text
            // of a property. Repeated keyframes replace the earlier ones.
            sheet.classes.set(name, [...(sheet.classes.get(name) ?? []), ...declarations]);
        }
    }
    return sheet;
}
