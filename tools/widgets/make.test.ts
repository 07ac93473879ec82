import { expect, test } from 'vitest';
import { listPictures } from '../pictures/names';
import { makeWidgets } from './make';
import { describe } from './problems';
import { readScripts } from './scripts';
import { readSources, type Source } from './sources';

const pictures = listPictures();

test('every screen of the game compiles, and the code names no others', () => {
    expect(makeWidgets(readSources(), pictures, readScripts()).problems.list.map(describe)).toEqual([]);
});

const shared: Source = { file: 'x/look', path: 'x/look', wcss: '.title {\n    color: $ink;\n}' };
const other: Source = { file: 'x/other', path: 'x/other', tpl: '<div></div>' };

/** Returns the problems of a screen called x/page. */
const problemsOf = (page: Partial<Source>) => {
    const source = { file: 'x/page', path: 'x/page', tpl: '<div></div>', ...page };
    return makeWidgets([shared, other, source], pictures).problems.list.map(describe);
};

test.each<[string, Partial<Source>, string]>([
    ['a style', { wcss: '.a {\n    widht: 10px;\n}' }, 'x/page.wcss:2: there is no style widht; did you mean width'],
    [
        'a number without unit',
        { wcss: '.a {\n\n    left: 10;\n}' },
        'x/page.wcss:3: left: 10 is invalid: a length needs px or %',
    ],
    ['a value', { wcss: '.a { display: block; }' }, 'x/page.wcss:1: display: block is invalid: there are flex, none'],
    ['a colour word', { wcss: '.a { color: red; }' }, 'x/page.wcss:1: color: red is invalid: a colour is #5C3A21'],
    ['a colour', { wcss: '.a { color: $inky; }' }, 'x/page.wcss:1: there is no colour $inky; did you mean ink'],
    ['an incomplete sheet', { wcss: '.a {\n color: $ink;\n' }, 'x/page.wcss:3: "}" is missing'],
    [
        'a picture in a style',
        { wcss: '.a { picture: coinn; }' },
        'x/page.wcss:1: there is no picture coinn; did you mean coin',
    ],
    [
        'a picture',
        { tpl: '<div>\n<img src="coinn" /></div>' },
        'x/page.tpl:2: there is no picture coinn; did you mean coin',
    ],
    [
        'a class of its own',
        { tpl: '<div w-class="a"></div>', wcss: '.b {}' },
        'x/page.tpl:1: there is no class a in x/page.wcss; there are b',
    ],
    [
        'a shared class',
        { tpl: '<div class="titel"></div>' },
        'x/page.tpl:1: there is no class titel in the shared sheets; there are title',
    ],
    [
        'a chosen class',
        { tpl: "<div w-class=\"{{it.a ? 'b c' : 'b'}}\"></div>", wcss: '.b {}' },
        'x/page.tpl:1: there is no class c in x/page.wcss; there are b',
    ],
    ['a widget', { tpl: '<div><othe$></othe$></div>' }, 'x/page.tpl:1: there is no widget x-othe; there are'],
    [
        'a widget in "w-tag"',
        { tpl: '<div><widget w-tag="othe$" /></div>' },
        'x/page.tpl:1: there is no widget x-othe; there are',
    ],
    ['an element', { tpl: '<p></p>' }, 'x/page.tpl:1: there is no element <p>; there are div, span'],
    ['an attribute', { tpl: '<div titel="a"></div>' }, 'x/page.tpl:1: there is no attribute titel'],
    [
        'a method',
        { tpl: '<div on-tap="go"></div>', ts: 'class A extends Widget {}' },
        'x/page.tpl:1: x/page.ts has no method go',
    ],
    ['a group', { cfg: '{\n "group": "mian" }' }, 'x/page.cfg:2: there is no group mian; did you mean main'],
    [
        'a text style on a box',
        { tpl: '<div class="title"></div>' },
        'x/page.tpl:1: color of class title does nothing on a <div>',
    ],
    [
        'a picture in a set',
        { tpl: undefined, cfg: '{\n"coin": 1 }' },
        'x/page.cfg:2: coin is shown as true or as {"showW"',
    ],
])('an error in %s is reported with file and line', (_what, page, message) => {
    const [first, ...others] = problemsOf(page);
    expect(first).toContain(message);
    expect(others).toEqual([]);
});

test('a misspelt screen name in code is reported with file and line', () => {
    const source = { file: 'src/app_c/menu', path: 'app_c/menu', tpl: '<div></div>' };
    const open = { file: 'src/app_c/door.ts', text: "popNew('app_c-menu');\npopNew('app_c-menuu');" };
    const { problems } = makeWidgets([source], pictures, [open]);
    expect(problems.list.map(describe)).toEqual([
        'src/app_c/door.ts:2: there is no widget app_c-menuu; there are psd-imgmap, app_c-menu',
    ]);
});

test('a broken screen throws its error when it is opened', () => {
    const source = { file: 'x/page', path: 'x/page', tpl: '<p></p>' };
    const [template] = makeWidgets([source], pictures).packages.get('x')!.templates;
    expect(template).toContain('throw new Error("x/page.tpl:1: there is no element <p>');
});

test('an animated class adds its keyframes to the screen, also if an expression chooses it', () => {
    const look = {
        ...shared,
        wcss: '.shake { animation: shake 1s infinite; } @keyframes shake { from { opacity: 0; } }',
    };
    const page = { file: 'x/page', path: 'x/page', tpl: `<div class="{{it.isNew ? 'shake' : ''}}"></div>` };
    const { packages, problems } = makeWidgets([look, page], pictures);
    const { sheets, templates } = packages.get('x')!;
    expect(problems.list).toEqual([]);
    expect(Object.keys(sheets['x/page.wcss'].anim as object)).toEqual(['shake']);
    expect(templates[0]).toContain('{"shake":"shake 1s linear 0ms infinite normal none"}');
});
