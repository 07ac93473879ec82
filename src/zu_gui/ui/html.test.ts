import { readFileSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import { getRealNode } from 'zu_gui/widget/real_node';
import { define, Stage } from 'zu_gui/widget/stage.fixture';
import { Widget } from 'zu_gui/widget/widget';
import { forelet, GUIHtml } from './html';
import { multi_text } from './innerhtml';

let stage: Stage;
const chosen = vi.fn();
const read = (name: string) => readFileSync(`src/zu_gui/ui/${name}.tpl`, 'utf8');

class Page extends Widget {
    choose = chosen;
}

beforeAll(async () => {
    stage = await Stage.open();
    define('zu_gui-ui-html', read('html'), { proto: GUIHtml, forelet });
    define('zu_gui-ui-innerhtml', read('innerhtml'), { proto: multi_text });
    define('test-page', '<div><zu_gui-ui-innerhtml>{{it.text}}</zu_gui-ui-innerhtml></div>', { proto: Page });
});

const runsOf = (text: string) => {
    const widget = new multi_text();
    widget.setProps(text);
    return widget.props.innerhtml;
};

test.each([
    ['', ''],
    ['你好', [{ dType: 'text', text: '你好' }]],
    ['one<br/>two', [{ dType: 'text', text: 'one\ntwo' }]],
    [
        'press <b style="color: #f00; font-size: 20px; left: 3px">here</b> now',
        [
            { dType: 'text', text: 'press ' },
            { dType: 'text', text: 'here', color: '#f00', 'font-size': '20px' },
            { dType: 'text', text: 'now' },
        ],
    ],
])('reads "%s"', (text, runs) => {
    expect(runsOf(text)).toEqual(runs);
});

test('reports a tag that is not closed, and shows nothing', () => {
    const alert = vi.fn();
    vi.stubGlobal('alert', alert);
    expect(runsOf('<b>open')).toEqual([]);
    expect(alert).toHaveBeenCalledWith('匹配失败');
    vi.unstubAllGlobals();
});

test('shows an image from any address', () => {
    const src = 'https://school.cn/a.png';
    const html = stage.show('zu_gui-ui-html', { innerhtml: [{ dType: 'image', src, width: '20px' }] });
    expect(stage.draw(getRealNode(html.tree))).toContain(`["backgroundImage","${src}"],["width","20px"]`);
});

test('a tap on a part calls a method of the page that contains the text', () => {
    const page = stage.show('test-page', { text: `go <b style="color:#ff0000" on-tap="choose('left')">left</b>` });
    const root = getRealNode(page.tree)!;
    const part = root.firstChild!.lastChild!;
    expect(stage.draw(part)).toMatch(/^span .*\["color","?#ff0000.* left$/);
    const { x, y, width, height } = part.getBoundingClientRect();
    const at = { clientX: x + width / 2, clientY: y + height / 2, pointerId: 1, isPrimary: true };
    stage.document.downFire(at);
    stage.document.upFire(at);
    expect(chosen).toHaveBeenCalledWith('left', expect.objectContaining({ type: 'pointerclick' }));
});
