import { namesOfAnimation } from 'zu_gui/compile/animation';
import { build, VARNAME } from 'zu_gui/compile/compile';
import { GuiBuilder } from 'zu_gui/compile/gui_builder';
import type { Attribute, Code, ElementNode, MarkupNode, Pieces } from 'zu_gui/compile/markup';
import { elementTags, eventOf, IMAGE_WIDGET } from 'zu_gui/compile/parts';
import { hasCode, isCode, staticText } from 'zu_gui/compile/pieces';
import { SourceError } from 'zu_gui/compile/sections';
import type { StyleTexts } from 'zu_gui/engine/class_file';
import { Tools } from 'zu_gui/engine/tools';
import { relative } from 'zu_gui/widget/widget';
import type { Pictures } from '../pictures/table';
import type { Styles } from './sheets';
import { nameOf, type Source } from './sources';
import { readDeclaration, stylesOfText } from './styles';
import { allowed } from './words';

/** What the template of a screen can refer to. */
export interface Context {
    pictures: Pictures;
    own: Styles;
    /** Classes that all screens may use. */
    shared: Styles;
    widgets: Set<string>;
    /** Reports a problem that doesn't break the template. */
    warn(line: number, message: string): void;
}

/** Attributes that an element acts on, or by which code finds it. */
const known = new Set([
    ...['id', 'key', 'name', 'group', 'anim', 'src', 'value', 'placeholder', 'enabled', 'isSendNextLayer'],
    ...['type', 'maxLength', 'minLength', 'scroll_type', 'layout'],
    ...['scroll_path', 'hsi', 'cellId', 'cellWidth', 'cellHeight', 'imageClip', 'borderImageClip', 'keeptransform'],
    ...['class', 'style', 'w-class', 'w-did', 'w-tag', 'w-props', 'w-plugin'],
]);

const builtInHandlers = new Set(['ok', 'cancel', 'process', '$ok', '$cancel', '$process', '$notify', 'paint']);

const refuse = (message: string, line: number): never => {
    throw new SourceError(message, line);
};

const find = (node: ElementNode, name: string) => node.attributes.find((attribute) => attribute.name === name);

/** Checks a template, and adds styles, classes and plugins to its elements. */
class Examiner {
    private name: string;

    constructor(
        private source: Source,
        private context: Context,
    ) {
        this.name = nameOf(source);
    }

    checkAll = (nodes: MarkupNode[]) => {
        for (const node of nodes) {
            if (node.kind === 'block') for (const { children } of node.branches) this.checkAll(children);
            if (node.kind !== 'element') continue;
            const isWidget = !elementTags.includes(node.tag);
            if (isWidget) this.checkWidget(node);
            for (const attribute of node.attributes) this.checkAttribute(attribute, isWidget);
            this.checkClasses(node);
            this.fitStroke(node);
            if (isButton(node)) node.attributes.push({ name: 'w-plugin', pieces: [PRESS], line: node.line });
            if (node.tag === 'img') this.placePicture(node);
            else if (node.tag === IMAGE_WIDGET) this.checkPicture(textOf(node), node.line);
            if (!isWidget) this.checkAll(node.children);
        }
    };

    private checkWidget({ tag, line, attributes }: ElementNode) {
        if (attributes.some(({ name }) => name === 'w-tag')) return;
        const { widgets } = this.context;
        if (!tag.includes('-') && !tag.endsWith('$')) {
            refuse(
                `there is no element <${tag}>; there are ${elementTags.join(', ')}, and widgets by their name`,
                line,
            );
        }
        const full = relative(tag, this.name);
        if (widgets.has(full)) return;
        refuse(`there is no widget ${full}; ${allowed(full, widgets)}`, line);
    }

    private checkAttribute({ name, pieces, line }: Attribute, isWidget: boolean) {
        if (eventOf(name)) this.checkHandler(staticText(pieces), line);
        else if (isWidget || known.has(name) || /^(data-|w-ev-|on-)/.test(name)) return;
        else if (!this.source.ts?.includes(name))
            refuse(`there is no attribute ${name}; ${allowed(name, known)}`, line);
    }

    /** Reports a method that the class lacks. A class that extends another screen may inherit it. */
    private checkHandler(text: string | undefined, line: number) {
        const method = text?.split('(')[0].trim();
        if (!method || builtInHandlers.has(method)) return;
        const { ts, path } = this.source;
        if (ts && (new RegExp(`\\b${method.replace('$', '\\$')}\\b`).test(ts) || !/extends Widget/.test(ts))) return;
        this.context.warn(line, `${path}.ts has no method ${method}`);
    }

    private checkClasses(node: ElementNode) {
        const { own, shared } = this.context;
        this.checkClass(node, find(node, 'w-class'), own, `${this.source.path}.wcss`);
        this.checkClass(node, find(node, 'class'), shared, 'the shared sheets');
    }

    private checkClass(node: ElementNode, attribute: Attribute | undefined, styles: Styles, where: string) {
        const names = wordsIn(attribute?.pieces ?? []);
        for (const name of names) {
            const texts = styles.classes.get(name);
            if (!texts)
                refuse(`there is no class ${name} in ${where}; ${allowed(name, styles.classes.keys())}`, node.line);
            const lost = node.tag === 'div' && Object.keys(texts!).find((style) => stylesOfText.has(style));
            if (!lost) continue;
            this.context.warn(node.line, `${lost} of class ${name} does nothing on a <div>: only a <span> has it`);
        }
        const moving = names.filter((name) => styles.animations.has(name));
        if (moving.length) this.animate(node, attribute!, moving, styles);
    }

    /**
     * Adds the animations of classes to the element's style, since classes can't start them. Copies their keyframes.
     */
    private animate(node: ElementNode, { pieces, line }: Attribute, names: string[], styles: Styles) {
        const animations = names.map((name) => [name, styles.animations.get(name)!]);
        for (const name of animations.flatMap(([, text]) => namesOfAnimation(text))) {
            this.context.own.keyframes[name] ??= styles.keyframes[name];
        }
        if (!hasCode(pieces)) {
            addStyle(node, 'animation', animations.map(([, text]) => text).join(','));
            return;
        }
        const classes = pieces.map((piece) => (isCode(piece) ? `_v.text(${piece.code})` : JSON.stringify(piece)));
        const code = `_v.motion(${classes.join('+')},${JSON.stringify(Object.fromEntries(animations))})`;
        addStyle(node, 'animation', { code, section: { kind: 'value', code, line } });
    }

    /** Makes the outline of a label fit its font size, unless its own class sets a width. */
    private fitStroke(node: ElementNode) {
        const { own, shared } = this.context;
        const textsOf = (name: string, { classes }: Styles): StyleTexts =>
            Object.assign({}, ...wordsOf(node, name).map((one) => classes.get(one)));
        const [common, mine] = [textsOf('class', shared), textsOf('w-class', own)];
        if (!common.textStroke || mine.textStroke || !mine.fontSize) return;
        const [, color] = common.textStroke.split(' ');
        addStyle(node, 'text-stroke', `${Math.round(Number.parseFloat(mine.fontSize) * STROKE)}px ${color}`);
    }

    private checkPicture(name: string | undefined, line: number) {
        if (name) this.context.pictures.check(name, line);
    }

    /** Replaces a still picture with a fixed name by a box with the picture's class. */
    private placePicture(node: ElementNode) {
        const source = find(node, 'src');
        const name = staticText(source?.pieces)?.trim();
        if (!source || !name || /[/:]/.test(name)) return;
        this.checkPicture(name, source.line);
        const { pictures } = this.context;
        if (!pictures.isStill(name)) return;
        node.tag = 'div';
        node.attributes = node.attributes.filter((attribute) => attribute !== source);
        const shared = find(node, 'class');
        const own = pictures.classOf(name);
        if (shared) shared.pieces = [`${own} `, ...shared.pieces];
        else node.attributes.push({ name: 'class', pieces: [own], line: node.line });
    }
}

const textOf = ({ children }: ElementNode) => {
    const pieces = children.flatMap((child): Pieces => (child.kind === 'text' ? child.pieces : []));
    return hasCode(pieces) ? undefined : staticText(pieces)?.trim();
};

const wordsOf = (node: ElementNode, name: string) =>
    staticText(find(node, name)?.pieces)?.split(/\s+/).filter(Boolean) ?? [];

/** Width of the outline relative to the font size. The inner half is hidden behind the text. */
const STROKE = 2 / 9;
const PRESS = '{"mod":"zu_common/ui/press"}';

/** Whether an element shrinks and plays a sound when pressed. Some screens do this themselves, in `on-down`. */
const isButton = (node: ElementNode) => {
    if (!find(node, 'on-tap') || find(node, 'on-down') || find(node, 'w-plugin')) return false;
    const classes = wordsIn(find(node, 'class')?.pieces ?? []);
    // The turning light on the screen of the wishing pool is no button, though a tap on it closes the screen.
    if (node.tag === 'img') return !classes.includes('turn');
    return node.tag === 'div' && classes.some((name) => name.startsWith('button_') && name !== 'button_grey');
};

/** Returns the names in a list of classes: the fixed ones, and those between which an expression chooses. */
function wordsIn(pieces: Pieces): string[] {
    const text = pieces.map((piece) => (isCode(piece) ? CHOICE : piece)).join('');
    const fixed = text.split(/\s+/).filter((word) => word && !word.includes(CHOICE));
    const chosen = pieces.filter(isCode).flatMap(({ code }) => [...code.matchAll(/[?:]\s*'([^']*)'/g)]);
    return [...new Set([...fixed, ...chosen.flatMap(([, words]) => words.split(/\s+/).filter(Boolean))])];
}
const CHOICE = '\0';

/** Adds a style, unless the element's `style` attribute already contains it. */
function addStyle(node: ElementNode, name: string, value: string | Code) {
    const style = find(node, 'style');
    const pieces = [`${name}: `, value, ';'];
    if (!style) node.attributes.push({ name: 'style', pieces, line: node.line });
    else if (!style.pieces.some((piece) => typeof piece === 'string' && piece.includes(`${name}:`))) {
        style.pieces = [...pieces, ...style.pieces];
    }
}

/** Returns the code of a template's function. Throws the first problem. */
export function compileTemplate(source: Source, context: Context): string {
    const encode = (name: string, value: string, line: number) =>
        readDeclaration({ name, value, line }, context.pictures).map(([property, text]): [string, unknown] => [
            property,
            Tools.analy(property, text),
        ]);
    const builder = new GuiBuilder({ prepare: new Examiner(source, context).checkAll, encode });
    builder.setVarname(VARNAME);
    return build(source.tpl!, builder);
}
