import { readDeclaration } from 'zu_gui/compile/style';
import { Widget } from 'zu_gui/widget/widget';
import { type Run, textStyles } from './html';

const MAX_RUNS = 100;
const ELEMENT = /<(\w+\s?[^>]*)>([\s\S]+?)<\/\w+\s*>/;

function readTag(tag: string): Record<string, string> {
    const found: Record<string, string> = {};
    const [, , style = ''] = /\bstyle\s*=\s*(["'])(.*?)\1/.exec(tag) ?? [];
    for (const declaration of style.split(';')) {
        const [name, value] = readDeclaration(declaration);
        if (value !== undefined && textStyles.includes(name)) found[name] = value;
    }
    const [, , handler] = /\bon-tap\s*=\s*(["'])(.*?)\1/.exec(tag) ?? [];
    if (handler) found['on-tap'] = handler;
    return found;
}

/** Splits a text into runs. Tags can't be nested. Returns undefined for malformed tags or too many runs. */
function parse(marked: string): Run[] | undefined {
    const runs: Run[] = [];
    let rest = marked.replaceAll('<br/>', '\n');
    for (let i = 0; i < MAX_RUNS; i++) {
        rest = rest.trim();
        if (!rest) return runs;
        const at = rest.indexOf('<');
        if (at !== 0) {
            const end = at < 0 ? rest.length : at;
            runs.push({ dType: 'text', text: rest.slice(0, end) });
            rest = rest.slice(end);
            continue;
        }
        const element = ELEMENT.exec(rest);
        if (!element) return undefined;
        const [all, tag, text] = element;
        runs.push({ dType: 'text', text, ...readTag(tag) });
        rest = rest.slice(0, element.index) + rest.slice(element.index + all.length);
    }
    return undefined;
}

/** Shows a text with tags. A tag styles a part of the text, and can name a method to call when this part is tapped. */
export class multi_text extends Widget<{ innerhtml: Run[] | '' }> {
    override setProps(marked: unknown) {
        const text = typeof marked === 'string' ? marked : '';
        const runs = text ? parse(text) : '';
        if (!runs && text) globalThis.alert?.('匹配失败');
        this.props.innerhtml = runs ?? [];
    }
}
