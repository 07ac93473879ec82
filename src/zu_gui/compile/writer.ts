/*
 * Turns the markup nodes of a template into the source of a function body that creates them. Each
 * element is sorted into parts and gets a type whose bits tell what can change. A constant subtree
 * becomes one entry of `table`, while an element with changing parts gets a descriptor that is
 * completed at run time. Statements collect in a Scope in the order in which they must run, and
 * the write methods return expressions that refer to them. Loops and conditions open inner scopes,
 * whose blocks list their own changing nodes.
 */
import { Tools } from 'zu_gui/engine/tools';
import { NodeType } from 'zu_gui/widget/node';
import type { Attribute, BlockNode, ElementNode, MarkupNode, Pieces } from './markup';
import { isStatic, type Parts, partsOf } from './parts';
import { fail, hasCode, isCode, isValue, splitDeclarations, staticText } from './pieces';
import { camelcase } from './style';
import { isObject, normalise, quote, writeObject, writeText, writeValue } from './write_value';

const { Static, For, If, Widget, WidgetRoot, Tag, Class, Style, Event, Attr, Content, Empty } = NodeType;

/** Returns the encoded values of a style declaration. */
export type Encode = (name: string, text: string, line: number) => [name: string, value: unknown][];

const encodeAlone: Encode = (name, text) => [[name, Tools.analy(name, text)]];

/** The statements of one block, and the names of its nodes that can change. */
class Scope {
    lines: string[] = [];
    dynamics: string[] = [];
    /**
     * Expression of the last "w-did" written in this scope. Only the block of a loop passes it on,
     * as the last argument of `_v.addItem`.
     */
    did = '';
}

/**
 * Sets one bit for each kind of part that can change. "w-did" has no bit, so an element whose only
 * code is its "w-did" still counts as fixed.
 */
function typeOf({ isWidget, tagCode, clazz, shared, style, events, attrs, content }: Parts): number {
    const any = (attributes: Attribute[]) => attributes.some(({ pieces }) => hasCode(pieces));
    const bits: [boolean, NodeType][] = [
        [isWidget, Widget],
        [tagCode !== undefined, Tag],
        [hasCode(clazz?.pieces) || hasCode(shared?.pieces), Class],
        [hasCode(style?.pieces), Style],
        [any(events), Event],
        [any(attrs), Attr],
        [hasCode(content), Content],
    ];
    return bits.reduce((type, [isSet, bit]) => (isSet ? type | bit : type), 0);
}

/** Writes the code that creates the nodes of a template. */
export class Writer {
    /**
     * Code of everything that all renders share: static nodes, constant descriptors and the constant parts of others.
     */
    table: string[] = [];
    /**
     * Never reset, so names stay unique across nested scopes and across all templates written by
     * the same Writer.
     */
    private count = 0;

    /**
     * `onFailure` returns the code for the catch clause around a descriptor's changing parts,
     * given a source line.
     */
    constructor(
        private onFailure: (line: number) => string,
        private encode: Encode = encodeAlone,
    ) {}

    /** Returns the body of a template's function. */
    writeRoot(nodes: MarkupNode[]): string {
        const scope = new Scope();
        let root = '';
        for (const node of nodes) {
            if (node.kind === 'code') scope.lines.push(node.code.code);
            else root = this.writeElement(node as ElementNode, scope, WidgetRoot);
        }
        const { dynamics, lines } = scope;
        // A root that is constant throughout is a shared entry and adds nothing to `dynamics`, so
        // no `indexs` is written for it.
        if (dynamics.length) lines.push(`${root}.indexs=[${dynamics}];`);
        return `${lines.join('\n')}\nreturn ${root};`;
    }

    private newName = () => `$${this.count++}`;

    /**
     * Equal code is stored once. The first text added gives `$s[0]`, and adding the same text
     * again gives `$s[0]` too. Entries are addressed by index, so `table` may grow but must not be
     * reordered.
     */
    private share(code: string): string {
        const known = this.table.indexOf(code);
        return `$s[${known < 0 ? this.table.push(code) - 1 : known}]`;
    }

    /** Returns an expression for the node. Statements that must run first are added to the scope. */
    private writeElement(node: ElementNode, scope: Scope, role = 0): string {
        const parts = partsOf(node);
        if (parts.did) scope.did = writeValue(parts.did.pieces, scope.lines, this.newName);
        const type = typeOf(parts) | role;
        // Being a widget or the root does not make an element change; any other bit does.
        const isFixed = !(type & ~(Widget | WidgetRoot));
        // The whole subtree becomes a single shared node here, which needs no name and no
        // statement in the scope.
        if (isFixed && parts.children.every(isStatic)) return this.share(this.writeStatic(parts, role));
        const name = this.newName();
        const isTracked = !isFixed || role !== 0;
        // The name is listed before the children are written, so a parent precedes its descendants
        // in `dynamics`, although its own statement comes after theirs.
        if (isTracked) scope.dynamics.push(name);
        const desc = isFixed ? this.share(this.writeDesc(parts)) : this.writeDynamic(parts, scope);
        const made = `_v.createVNode(${desc},${this.writeChildren(parts.children, scope)},${type})`;
        // A fixed element with changing children is returned inline. Its expression refers only to
        // shared entries and to names that earlier statements have declared.
        if (!isTracked) return made;
        scope.lines.push(`const ${name}=${made};`);
        return name;
    }

    private writeStatic(parts: Parts, role = 0): string {
        // The cast holds because the caller has checked the children with `isStatic`, and
        // `partsOf` has moved text into the content or rejected it.
        const children = parts.children.map((child) => this.writeStatic(partsOf(child as ElementNode)));
        const type = Static | (parts.isWidget ? Widget : 0) | role;
        return `_v.createVNode(${this.writeDesc(parts)},${children.length ? `[${children}]` : 'undefined'},${type})`;
    }

    private writeChildren(nodes: MarkupNode[], scope: Scope): string {
        const written: string[] = [];
        for (const node of nodes) {
            if (node.kind === 'code') scope.lines.push(node.code.code);
            else if (node.kind === 'block') written.push(this.writeBlock(node, scope));
            else if (node.kind === 'element') written.push(this.writeElement(node, scope));
        }
        return written.length ? `[${written}]` : 'undefined';
    }

    /**
     * A loop creates its node first and adds one block per pass. A condition declares a variable,
     * which the branch that runs sets to its block.
     */
    private writeBlock({ branches, end }: BlockNode, scope: Scope): string {
        const name = this.newName();
        const isLoop = branches[0].head.section.kind !== 'if';
        if (isLoop && branches.length > 1) fail('a loop has no {{else}}', branches[1].head.section.line);
        const { lines } = scope;
        scope.dynamics.push(name);
        lines.push(isLoop ? `const ${name}=_v.createVNode(undefined,[],${For | Empty});` : `let ${name};`);
        branches.forEach(({ head, children }, index) => {
            const inner = new Scope();
            const written = this.writeChildren(children, inner);
            // The branch number, counted from 1, sits above the lower 16 bits, so branches differ
            // in type: the second one adds 2 << 16 = 131072.
            const type = isLoop ? 0 : (If | Empty) + ((index + 1) << 16);
            const block = `_v.createBlock(undefined,${written},${type},[${inner.dynamics}])`;
            const did = inner.did ? `,${inner.did}` : '';
            // The statements of a branch must stand between its own head and the next one, so that
            // they run only if the branch does.
            lines.push(head.code, ...inner.lines, isLoop ? `_v.addItem(${name},${block}${did});` : `${name}=${block};`);
        });
        lines.push(end.code);
        // If no branch has run, an empty block with branch number 0 takes the place, so the parent
        // has the same number of children in each render.
        if (!isLoop) lines.push(`${name}=${name}||_v.createBlock(undefined,undefined,${If | Empty},[]);`);
        return name;
    }

    // ---- descriptors

    private fixedParts({ clazz, shared, style, events, attrs, content, isWidget }: Parts): Record<string, unknown> {
        const words = (attribute?: Attribute) => staticText(attribute?.pieces)?.split(/\s+/).filter(Boolean);
        const map = (attributes: Attribute[]) =>
            attributes.length && !attributes.some(({ pieces }) => hasCode(pieces))
                ? Object.fromEntries(attributes.map(({ name, pieces }) => [name, normalise(staticText(pieces)!)]))
                : undefined;
        const text = staticText(content);
        // The order of these keys is the order of the arguments of `_v.createDesc` after the tag.
        // A part that changes is undefined here, which keeps its place in the list. One event with
        // code makes the whole map undefined, and `writeDynamic` then writes all of its entries.
        return {
            clazz: words(clazz),
            class: words(shared),
            style: style && !hasCode(style.pieces) ? this.readStyle(style).fixed : undefined,
            events: map(events),
            attrs: map(attrs),
            content: text && isWidget && isObject([text]) ? parseObject(text) : text && normalise(text).trim(),
        };
    }

    private writeDesc(parts: Parts, write = quote): string {
        const fixed = this.fixedParts(parts);
        return `_v.createDesc(${[quote(parts.tag), ...Object.values(fixed).map(write)]})`;
    }

    /** Writes a descriptor in which something changes. All renders share its constant objects. */
    private writeDynamic(parts: Parts, scope: Scope): string {
        const name = this.newName();
        const { clazz, shared, style, events, attrs, content, isWidget, tagCode } = parts;
        // Steps are kept apart from the scope's lines because they go inside the try block. Helper
        // variables for texts with conditions are declared there as well.
        const steps: string[] = [];
        const value = (pieces: Pieces) => writeValue(pieces, steps, this.newName);
        const text = (pieces: Pieces) => writeText(pieces, steps, this.newName);
        const setMap = (field: string, attributes: Attribute[]) => {
            if (!attributes.some(({ pieces }) => hasCode(pieces))) return;
            const entries = attributes.map((one) => `${quote(one.name)}:${value(one.pieces)}`);
            steps.push(`${name}.${field}={${entries}};`);
        };
        if (hasCode(clazz?.pieces)) steps.push(`${name}.clazz=${text(clazz!.pieces)};`);
        if (hasCode(shared?.pieces)) steps.push(`${name}.class=[${text(shared!.pieces)}];`);
        if (hasCode(style?.pieces)) steps.push(`${name}.style=${this.writeStyle(style!, steps)};`);
        setMap('events', events);
        setMap('attrs', attrs);
        if (hasCode(content)) steps.push(this.writeContent(name, content!, isWidget, value));
        if (isWidget && (hasCode(content) || attrs.some(({ pieces }) => hasCode(pieces)))) {
            // This has to follow the steps that set `content` and `attrs`, since it hashes their
            // final values.
            steps.push(`${name}.propsHash=_hash.anyHash(${name}.content??${name}.attrs);`);
        }
        if (tagCode) steps.push(`${name}.tag=${value(tagCode)};`);
        const shareObjects = (one: unknown) => (typeof one === 'object' && one ? this.share(quote(one)) : quote(one));
        const guard = `}catch(_e){${this.onFailure(lineOfCode(parts))}}`;
        // The descriptor is created before the try block, so its constant parts exist even if a
        // step throws. The steps after the failing one are then skipped.
        scope.lines.push(`const ${name}=${this.writeDesc(parts, shareObjects)};try{${steps.join('')}${guard}`);
        return name;
    }

    private writeContent(name: string, content: Pieces, isWidget: boolean, value: (pieces: Pieces) => string): string {
        // Trimming lets a lone section surrounded by spaces count as a single piece, so that its
        // value keeps its type instead of becoming a string.
        if (isWidget) return `${name}.content=${isObject(content) ? writeObject(content) : value(trimmed(content))};`;
        const [first] = content;
        if (content.length === 1 && isCode(first) && isValue(first)) return `_v.addContent(${first.code},${name});`;
        return `${name}.content=${value(content)};`;
    }

    /**
     * Separates constant and changing declarations. `isPlain` is false if that is impossible: the style contains
     * conditions, or a name or a whole declaration comes from code.
     */
    private readStyle({ pieces, line }: Attribute) {
        const fixed: Record<string, unknown> = {};
        const changing: [name: string, value: Pieces][] = [];
        for (const [first, ...others] of splitDeclarations(pieces)) {
            const colon = isCode(first) ? -1 : first.indexOf(':');
            if (colon < 0 || others.some((piece) => isCode(piece) && !isValue(piece))) {
                if (!hasCode(pieces)) fail(`a style is "name: value; ...", not "${first}"`, line);
                return { fixed, changing, isPlain: false };
            }
            const name = camelcase((first as string).slice(0, colon).trim());
            const value = [(first as string).slice(colon + 1).trim(), ...others].filter((piece) => piece !== '');
            const text = staticText(value);
            // One declaration may be encoded as several entries. If a name occurs twice, the later
            // entry wins.
            if (text === undefined) changing.push([name, value]);
            else Object.assign(fixed, Object.fromEntries(this.encode(name, text.trim(), line)));
        }
        return { fixed, changing, isPlain: true };
    }

    /** Changing declarations come first, because the painter uses the first value that it finds. */
    private writeStyle(style: Attribute, steps: string[]): string {
        const { fixed, changing, isPlain } = this.readStyle(style);
        // The whole text, constant declarations included, is then assembled and parsed at run
        // time.
        if (!isPlain) return `_s(${writeText(style.pieces, steps, this.newName)},{})`;
        const entries = changing.map(([name, value]) => {
            const written = writeValue(value, steps, this.newName);
            // A value made of one section keeps its type and goes through `_v.given`. A mixed one
            // such as "{{x}}px" is already a string, `(""+_v.text(x)+"px")`, and needs no reader.
            const reader = name === 'animation' ? '_v.animation' : value.length === 1 ? '_v.given' : '';
            return `${quote(name)}:${reader}${reader ? `(${written})` : written}`;
        });
        const moving = `{${entries}}`;
        return Object.keys(fixed).length ? `[${moving},${this.share(quote(fixed))}]` : moving;
    }
}

/**
 * Evaluates the text as JavaScript, so keys need no quotes. The parentheses matter if the text
 * starts with a line break, after which a bare `return` would end and give undefined.
 */
const parseObject = (text: string) => new Function(`return (${text})`)();

/**
 * Trims only the outer ends, so spaces between a text and a section stay. A section with only
 * white space around it ends up as the single piece.
 */
const trimmed = (pieces: Pieces): Pieces => {
    const ends = pieces.map((piece, i) => {
        if (isCode(piece)) return piece;
        const start = i === 0 ? piece.trimStart() : piece;
        return i === pieces.length - 1 ? start.trimEnd() : start;
    });
    return ends.filter((piece) => piece !== '');
};

/**
 * Gives one line for the whole descriptor: that of the first section in the content, otherwise
 * that of the first attribute with code. The result is 0 if only "w-tag" contains code.
 */
function lineOfCode({ clazz, shared, style, events, attrs, content }: Parts): number {
    const code = content?.find(isCode);
    if (code) return code.section.line;
    return [clazz, shared, style, ...events, ...attrs].find((one) => hasCode(one?.pieces))?.line ?? 0;
}
