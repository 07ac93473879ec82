/*
 * Lets tests run real templates and widgets without a screen. `define` compiles a template and
 * registers it as a widget; `Stage.open` then gives a document in which `show` creates registered
 * widgets and flushes their paint commands. The stage wraps the document's `applyStyle` to record
 * styles by style object, and `isSeen` and `draw` read these records later. `play` starts an
 * animation, and `pass` moves the shared animation clock by hand.
 */
import { loadFlex } from 'engine/gui/shared/flex';
import { build, VARNAME } from 'zu_gui/compile/compile';
import { GuiBuilder, type Knowledge } from 'zu_gui/compile/gui_builder';
import { AnimationControl } from 'zu_gui/engine/animation';
import { AnimeTools, type KeyFrames } from 'zu_gui/engine/animation_tools';
import { Document } from 'zu_gui/engine/document';
import type { Element, TextElement } from 'zu_gui/engine/element';
import { AnimationCmd } from 'zu_gui/engine/tools';
import { now } from 'zu_utils/lang/time';
import { flushPaint } from './flush';
import type { Forelet } from './forelet';
import { VNode } from './node';
import { Painter } from './painter';
import { toFun } from './tpl';
import { type Data, factory, register, Widget, type WidgetClass, type WidgetFiles } from './widget';

/** Compiles a template. `knowledge` contains optional steps of the build. */
export function compileTpl(text: string, path = 'test/screen.tpl', knowledge?: Knowledge) {
    const builder = new GuiBuilder(knowledge);
    builder.setVarname(VARNAME);
    return toFun(build(text, builder), path);
}

type Definition = {
    proto?: WidgetClass;
    config?: Data;
    forelet?: Forelet;
    files?: Partial<WidgetFiles>;
};

export function define(name: string, text: string, { proto = Widget, config, forelet, files }: Definition = {}) {
    // The name gives the path: `ui-page-inner` becomes `ui/page/inner.tpl` in the folder
    // `ui/page/`. Relative image paths in the template are resolved from there.
    const path = `${name.replaceAll('-', '/')}.tpl`;
    const tpl = { value: compileTpl(text, path), path };
    const sheet = config && { value: config };
    const folder = path.slice(0, path.lastIndexOf('/') + 1);
    register(
        name,
        () => new proto(),
        tpl,
        proto,
        undefined,
        sheet,
        forelet && (() => forelet),
        { tpl: path, ...files },
        folder,
    );
}

/** A document that draws nothing and records the styles of its elements. */
export class Stage {
    readonly document: Document;
    readonly painter: Painter;
    private styles = new Map<unknown, Record<string, unknown>>();

    private constructor() {
        // Warnings are silenced only while the document is constructed; the saved function is put
        // back right after.
        const { warn } = console;
        console.warn = () => {};
        this.document = new Document(1024, 1920, null);
        console.warn = warn;
        this.painter = new Painter(this.document);
        // The method is bound before it is replaced, so the wrapper can call it without calling
        // itself.
        const apply = this.document.applyStyle.bind(this.document);
        this.document.applyStyle = (style, key, value) => {
            const applied = this.styles.get(style) ?? {};
            this.styles.set(style, applied);
            // An undefined value is passed on but not recorded, so the record keeps the last value
            // that was set.
            if (value !== undefined) applied[key] = value;
            return apply(style, key, value);
        };
    }

    static async open() {
        // The constructor is private, so a stage is made here, after `loadFlex` has finished.
        await loadFlex();
        return new Stage();
    }

    /** Shows a widget in its own box. */
    show(name: string, props?: Data): Widget {
        const widget = factory(name, this.painter)!;
        const place = new VNode({ tag: 'div' }, undefined, 0);
        place.realNode = this.document.createElement('div')!;
        this.document.body.appendChild(place.realNode);
        // The parent is set before `create` and `paint`, so the widget has a parent element from
        // its first paint.
        widget.parentNode = place;
        if (props !== undefined) widget.setProps(props);
        widget.create();
        widget.paint();
        // Carries out the queued commands, so that callers can inspect the elements as soon as
        // `show` returns.
        flushPaint();
        return widget;
    }

    /** Whether the element isn't hidden by its own styles. Ignores its classes and its parent elements. */
    isSeen(element: Element): boolean {
        // An element without recorded styles counts as seen. Visibility is compared with the
        // boolean false, display with a text.
        const { visibility = true, display } = this.styles.get(element.style) ?? {};
        return visibility !== false && display !== 'none';
    }

    play(element: Element, frames: KeyFrames, duration = 1000) {
        const command = Object.assign(new AnimationCmd(frames.name), { duration });
        element.style.addAnimation(AnimeTools.initRuntimeAnimation(command, frames));
    }

    /** Plays all animations for the given time, rounded up to frames of 16 milliseconds. */
    pass(milliseconds: number) {
        // Starts from the real time if the clock isn't set yet. For 20 milliseconds the loop runs
        // twice and moves the clock by 32.
        AnimationControl.now ||= now();
        for (let time = 0; time < milliseconds; time += 16) {
            AnimationControl.now += 16;
            AnimationControl.analy();
        }
    }

    /** Describes an element and its descendants as text: tag, classes, id, title, styles and content. */
    draw(element: Element | undefined, indent = ''): string {
        if (!element) return '';
        const { id, title } = element.attributes as Record<string, unknown>;
        const parts = [element.tag, element.className.join('.'), JSON.stringify({ id, title })];
        // Sorted, so that the same styles give the same text in whatever order they were set.
        const styles = Object.entries(this.styles.get(element.style) ?? {}).sort();
        const text = element.tag === 'span' ? (element as TextElement).nodeValue : '';
        const kids: string[] = [];
        for (let kid = element.firstChild; kid; kid = kid.nextSibling) kids.push(this.draw(kid, `${indent}  `));
        return [`${indent}${parts.join(' ')} ${JSON.stringify(styles)} ${text}`, ...kids].join('\n');
    }
}
