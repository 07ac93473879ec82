import { readDeclaration } from 'zu_gui/compile/style';
import { ZUSYS } from 'zu_sys/index';
import { allHash } from 'zu_utils/util/hash';
import { getSupportedProperty } from './html';
import type { Styles } from './node';
import type { Widget } from './widget';

const { relativePath } = ZUSYS.BaseTools;

/** Styles by class name. */
export type StyleSheet = Record<string, Styles>;

const BLOCK = /([^{}]+)\{([^{}]*)\}/g;
const COMMENT = /\/\*[\s\S]*?\*\//g;
const IMAGE_URL = /^url\(\s*["']?(.*?)["']?\s*\)$/;

/** Returns the classes of a page's style sheet. Resolves relative image paths, starting from `path`. */
export function parse(text: string, path = ''): StyleSheet {
    const sheet: StyleSheet = {};
    for (const [, selectors, declarations] of text.replace(COMMENT, '').matchAll(BLOCK)) {
        const styles = parseEffect(declarations, path);
        for (const selector of selectors.split(',')) {
            const [, name] = /^\.([\w-]+)$/.exec(selector.trim()) ?? [];
            if (name) sheet[name] = mergeStyle(sheet[name], styles);
        }
    }
    return sheet;
}

/** Returns the declarations of one block, by their names in this browser. */
export function parseEffect(text: string, path = ''): Styles {
    const styles: Styles = {};
    for (const declaration of text.split(/;(?![^(]*\))/)) {
        const [name, value] = readDeclaration(declaration);
        const known = name && getSupportedProperty(name);
        if (known && value) styles[known] = parseEffect2(value, path);
    }
    return styles;
}

/** Resolves the path of an image. Other values stay as they are. */
export function parseEffect2(value: string, path = ''): string {
    const [, source] = IMAGE_URL.exec(value) ?? [];
    if (source === undefined) return value;
    return `url(${source.includes(':') ? source : relativePath(source, path)})`;
}

/** Merges the styles of all classes in the text; later ones win. */
export const calcClazz = (names: string, find: (name: string) => Styles | undefined): Styles =>
    names
        .split(/\s+/)
        .filter(Boolean)
        .reduce((styles, name) => mergeStyle(styles, find(name)), {} as Styles);

/**
 * Merges the styles of all classes in the text. Each class comes from the nearest sheet that has it, starting with the
 * widget's own.
 */
export function readClazz(widget: Widget, names: string): Styles {
    const find = (name: string) => {
        for (let at: Widget | undefined = widget; at; at = at.parentNode?.widget) {
            const styles = at.getSheet()?.[name];
            if (styles) return styles as Styles;
        }
        return undefined;
    };
    return calcClazz(names, find);
}

export const mergeStyle = (style: Styles | undefined, more: Styles | undefined): Styles => ({ ...style, ...more });

export const filter = (style: Styles, keeps: (name: string, value: unknown) => boolean): Styles =>
    Object.fromEntries(Object.entries(style).filter(([name, value]) => keeps(name, value)));

/** Returns the properties that `others` doesn't set. */
export const filteStyle = (style: Styles, others: Styles | undefined): Styles =>
    filter(style, (name) => !others || !(name in others));

/** Returns the properties that are new or have changed. */
export const difference = (style: Styles, before: Styles | undefined): Styles =>
    filter(style, (name, value) => !before || !(name in before) || before[name] !== value);

/** Like `difference`, but compares the content of lists and objects. */
export const differenceStyle = (style: Styles, before: Styles | undefined): Styles =>
    filter(style, (name, value) => !before || !(name in before) || allHash(before[name], 0) !== allHash(value, 0));
