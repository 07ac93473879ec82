/*
 * Checks templates from their source to what they produce. Some tests draw a widget on a stage and
 * compare the visible texts; others call the compiled function directly and look at the
 * descriptors of its nodes. Mistakes are provoked through `build`, which throws them, because
 * `compile` turns them into an empty source.
 */
import { beforeAll, expect, test } from 'vitest';
import { NodeType, type VNode } from 'zu_gui/widget/node';
import { compileTpl, define, Stage } from 'zu_gui/widget/stage.fixture';
import { compile } from 'zu_gui/widget/tpl';
import { type Builder, build } from './compile';
import { GuiBuilder } from './gui_builder';
import type { SourceError } from './sections';

let stage: Stage;

// Opened once and shared by the tests that draw, so widgets of earlier cases may still exist when
// a later one runs.
beforeAll(async () => {
    stage = await Stage.open();
});

/** Returns the texts that a template shows. */
function texts(template: string, props: unknown): string[] {
    // The name comes from the two lengths: the first case below has 23 characters of template and
    // 7 of JSON, so 23 * 31 + 7 gives "test-texts-720".
    const name = `test-texts-${Math.abs(template.length * 31 + JSON.stringify(props).length)}`;
    define(name, `<div>${template}</div>`);
    const widget = stage.show(name, props);
    // Skips the first line of the drawing and keeps what follows the first "] " of the others.
    // Lines without text are dropped, so an empty span leaves no trace in the result.
    const lines = stage.draw(widget.tree!.realNode).split('\n').slice(1);
    return lines.map((line) => line.slice(line.indexOf('] ') + 2).trim()).filter(Boolean);
}

// Each row holds a template, its props and the texts expected. In the third row the path
// `it.a.b.c` fails, which removes the whole text of its span, even the literal "<". In the row
// with `let`, 4 * 2 gives 8 and the statement raises it to 9 before it is shown.
test.each<[string, unknown, string[]]>([
    ['<span>a{{it.n}}b</span>', { n: 5 }, ['a5b']],
    ['<span>\n    第一行\n    第二行\n</span>', {}, ['第一行第二行']],
    ['<span>{{it.missing}}</span><span>&lt;{{it.a.b.c}}</span><span>后</span>', {}, ['后']],
    ['{{if it.n > 2}}<span>多</span>{{elseif it.n}}<span>少</span>{{else}}<span>无</span>{{end}}', { n: 1 }, ['少']],
    ['{{for i, offer of it.all}}<span>{{i}}{{offer}}</span>{{end}}', { all: ['甲', '乙'] }, ['0甲', '1乙']],
    ['{{for one of it.none}}<span>{{one}}</span>{{end}}<span>{{it.n}}</span>', { n: 0 }, ['0']],
    ['{{let n = it.n * 2}}{{: n++}}<span>{{n}}</span>', { n: 4 }, ['9']],
    ['{{let i = 0}}{{while i < 2}}{{: i++}}<span>{{i}}</span>{{end}}', {}, ['1', '2']],
    ['<span>{{\\it.n}}{{% 注释 }}</span>', {}, ['{{it.n}}']],
    ['<span>{{if it.n}}有{{else}}没有{{end}}课</span>', { n: 0 }, ['没有课']],
])('%s', (template, props, shown) => {
    expect(texts(template, props)).toEqual(shown);
});

test('a mistake is reported with its line and its remedy', () => {
    // Returns "" if the template compiles. Lines are counted from 0 inside the compiler, hence the
    // added 1.
    const complaint = (text: string) => {
        try {
            // A builder keeps the pieces it has received, so each template needs a new one.
            build(text, new GuiBuilder());
            return '';
        } catch (error) {
            const { line, message } = error as SourceError;
            return `${line + 1}: ${message}`;
        }
    };
    const wrong: [string, string][] = [
        ['<div>\n  校长\n</div>', '1: text needs a <span> around it: 校长'],
        ['{{if it.a}}<div></div>{{end}}', '1: a template is one element that is always there: put all into one <div>'],
        ['<div>\n{{if it.a}}<span>a</span>\n</div>', '2: {{if ...}} has no {{end}}'],
        ['<div>\n<span>a</div>', '2: <span> of line 2 has no </span> before </div'],
        ['<div>{{ifOpen}}</div>', '1: {{ifOpen}} reads as {{if Open}}; a name needs brackets: {{(ifOpen)}}'],
        ['<div>\n\n<span>{{it.a +}}</span></div>', "3: Unexpected token ')' in {{it.a +}}"],
        ['<div>{{for it.all}}<div></div>{{end}}</div>', '1: template compile exception: for it.all'],
    ];
    // Comparing whole lists shows all differing messages in one failure, instead of stopping at
    // the first.
    expect(wrong.map(([text]) => complaint(text))).toEqual(wrong.map(([, message]) => message));
    expect(complaint('<div on-click="a"></div>')).toContain('there is no on-click; there are on-up, on-down, on-tap');
    // A declaration without "=" is rejected by the writer for `let`; through `compile` this is
    // seen as an empty source.
    expect(compile('<div>{{let a}}</div>', GuiBuilder as never)).toBe('');
});

test('props of a child keep their types, and their hash changes only with them', () => {
    const tpl = compileTpl(
        '<div><a-b n="{{it.n}}" t="x{{it.n}}"></a-b><a-b>{ list: [1, {{it.n}}], "t": "第{{it.n}}" }</a-b></div>',
    );
    // Skips the first entry, which belongs to the enclosing `<div>`, and leaves the two children.
    const render = (n: unknown) =>
        tpl({}, { n }, {}, undefined as never)
            .indexs!.slice(1)
            .map(({ desc }) => desc!);
    const [first, second] = render(5);
    // A value that fills the whole attribute stays a number, while one mixed with text becomes
    // part of a string.
    expect(first.attrs).toEqual({ n: 5, t: 'x5' });
    expect(second.content).toEqual({ list: [1, 5], t: '第5' });
    // Both renderings create new objects, so equal hashes show that the content counts and not the
    // identity.
    expect(render(5).map(({ propsHash }) => propsHash)).toEqual([first.propsHash, second.propsHash]);
    // The number 5 and the string "5" look alike as text but must not share a hash.
    expect(render('5')[0].propsHash).not.toBe(first.propsHash);
});

test('"w-tag" sets the tag of a node by a word, by a value, or by both', () => {
    const tpl = compileTpl(
        `<div><widget w-tag="a-b">{ n: 1 }</widget><widget w-tag="a-{{it.c}}" /><widget w-tag="{{it.d}}" /><p w-tag="span">课</p></div>`,
    );
    const { children } = tpl({}, { c: 'c', d: 'a-d' }, {}, undefined as never);
    // Takes the tag, whether the node is a widget, and the content. The last case turns a `<p>`
    // into a plain "span", so its widget flag must be off and its content is the text itself.
    const nodes = (children as VNode[]).map(({ desc, type }) => [
        desc!.tag,
        (type & NodeType.Widget) > 0,
        desc!.content,
    ]);
    expect(nodes).toEqual([
        ['a-b', true, { n: 1 }],
        ['a-c', true, undefined],
        ['a-d', true, undefined],
        ['span', false, '课'],
    ]);
});

test('an animation needs no seven words, and an empty one stops it', () => {
    const tpl = compileTpl(
        `<div style="animation: {{it.a}}; opacity: {{it.b}}"><div style="animation: {{_v.motion(it.a, { x: 'x 1s' })}}"></div></div>`,
    );
    const styles = (a: string) => tpl({}, { a }, {}, undefined as never).indexs!.map(({ desc }) => desc!.style);
    // `it.b` isn't given, so the opacity is undefined in each rendering. The inner animation takes
    // "x 1s" from the map under the name "x", not the 200ms of the outer one.
    expect(styles('x 200ms both')).toEqual([
        { animation: 'x 200ms linear 0ms 1 normal both', opacity: undefined },
        { animation: 'x 1s linear 0ms 1 normal none' },
    ]);
    expect(styles('')).toEqual([{ animation: '', opacity: undefined }, { animation: '' }]);
});

test('older hosts get loops by index', () => {
    const pieces: string[] = [];
    let names = 0;
    // Records the calls in their order instead of generating a function. It has no `onFailure`, so
    // the catch blocks stay empty, and the version "es5" selects the loop with an index.
    const plain = {
        line: 0,
        version: 'es5',
        putCode: (code: string) => pieces.push(code),
        putText: (text: string) => pieces.push(text),
        putVar: (code: string) => pieces.push(`<${code}>`),
        putComment: () => {},
        getTempVar: () => `t${names++}`,
        useFor1: () => pieces.push('FOR1'),
        useFor2: () => pieces.push('FOR2'),
        funString: () => pieces.join(' '),
    } as unknown as Builder;
    // "FOR2" comes first because the helper is requested while the head of the loop is still being
    // made. `t0` holds the pairs and `t1` the index.
    expect(build('{{for k,v of it}}{{v}}{{end}}', plain)).toBe(
        'FOR2 try{for(var t0=FOR2(it),t1=0;t1<t0.length;t1++){var k=t0[t1][0],v=t0[t1][1]; <v> }}catch(_e){}',
    );
});
