/*
 * Runs screens of the game in Node.js straight from their source files. `openScreenStage` opens a
 * stage, defines the picture widget and then the named screens, whose templates lead to further
 * widgets that are defined the same way. The functions it returns walk the tree of real nodes,
 * where texts are the `span` elements. File paths are relative, so the process has to run in the
 * project's root folder.
 */
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { elementTags } from 'zu_gui/compile/parts';

import type { Element, TextElement } from 'zu_gui/engine/element';
import { EventTypes, type GuiEvent } from 'zu_gui/engine/event_base';
import { ImgMap, type ImgMapConfig } from 'zu_gui/ui/imgmap';
import { Forelet } from 'zu_gui/widget/forelet';
import { getRealNode } from 'zu_gui/widget/real_node';
import { define, Stage } from 'zu_gui/widget/stage.fixture';
import { lookup, relative, Widget, type WidgetClass } from 'zu_gui/widget/widget';
import { nameOf, readSources, type Source } from './sources';

const sources = new Map(readSources().map((source) => [nameOf(source), source]));
const TAG = /<([a-z][\w-]*\$*)/g;

/** Has a picture for every name. The build checks the names, and reading the atlases takes long. */
const anyPicture: ImgMapConfig = {
    imgs: new Proxy<ImgMapConfig['imgs']>(
        {},
        { get: (_imgs, name) => (name ? { groupI: 0, clazz: String(name), top: 0, left: 0, w: 1, h: 1 } : undefined) },
    ),
    groups: [{ path: 'none', w: 1, h: 1 }],
    groupsMap: {},
    keyFramesMap: {},
};

/** Defines a screen of the game, and the widgets in its template, from their files. */
async function declare(name: string) {
    const source = sources.get(name);
    // Names without a template or already defined end here. As `define` comes before the tags are
    // followed, this also ends the recursion for a template that contains its own widget.
    if (!source?.tpl || lookup(name)) return;
    const { proto, forelet } = await readClass(source);
    define(name, source.tpl, { proto, forelet, config: source.cfg && JSON.parse(source.cfg) });
    const tags = [...source.tpl.matchAll(TAG)].map(([, tag]) => tag).filter((tag) => !elementTags.includes(tag));
    await Promise.all(tags.map((tag) => declare(relative(tag, name))));
}

async function readClass({ file, ts }: Source) {
    // `resolve` is needed because `import` would look up a relative path from this module, not
    // from the working folder.
    const exports = ts ? Object.values(await import(resolve(`${file}.ts`))) : [];
    // `Widget` itself doesn't match, as its prototype is no instance of itself; the first export
    // that extends it is taken.
    const isScreen = (one: unknown): one is WidgetClass => typeof one === 'function' && one.prototype instanceof Widget;
    return {
        proto: exports.find(isScreen) ?? Widget,
        forelet: exports.find((one): one is Forelet => one instanceof Forelet),
    };
}

/** Returns functions that show, read and tap the named screens of the game in Node.js. */
export async function openScreenStage(...names: string[]) {
    const stage = await Stage.open();
    if (!lookup('psd-imgmap')) {
        define('psd-imgmap', readFileSync('src/zu_gui/ui/imgmap.tpl', 'utf8'), { proto: ImgMap, config: anyPicture });
    }
    await Promise.all(names.map(declare));

    const elementsIn = (element: Element | undefined): Element[] => {
        if (!element) return [];
        const found = [element];
        // Parents come before their kids, and kids in their order, so the first match in `touch`
        // is the first in the tree.
        for (let kid = element.firstChild; kid; kid = kid.nextSibling) found.push(...elementsIn(kid));
        return found;
    };
    const textsIn = (widget: Widget) =>
        elementsIn(getRealNode(widget.tree)).filter((element): element is TextElement => element.tag === 'span');
    let time = 0;
    const touch = (kind: 'down' | 'click') => (widget: Widget, text: string) => {
        // Part of the text is enough: "Play" also finds "Play again" if that stands first.
        const element = textsIn(widget).find(({ nodeValue }) => String(nodeValue).includes(text));
        if (!element) throw new Error(`nothing says "${text}"`);
        // Presses and taps share this clock: the first touch is at 1000, the next at 2000.
        time += 1000;
        element[kind]({ type: EventTypes[kind], timeStamp: time, path: [], x: 0, y: 0 } as unknown as GuiEvent);
    };
    return {
        stage,
        show: (name: string, props?: unknown) => stage.show(name, props),
        texts: (widget: Widget) => textsIn(widget).map(({ nodeValue }) => String(nodeValue)),
        /** Presses the element with this text. */
        press: touch('down'),
        /** Taps the element with this text. */
        tap: touch('click'),
    };
}
