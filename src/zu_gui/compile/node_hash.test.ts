/*
 * Runs the compile helpers on small hand-made inputs and compares exact results. Nodes pass
 * through the hash functions, texts and values go into both kinds of nodes, style texts become an
 * object or a map, and pieces of generated code are rewritten in place. Within the hash test, the
 * order of the calls matters.
 */
import { expect, test } from 'vitest';
import * as withDesc from 'zu_gui/widget/tpl';
import * as flat from './gui_tpl';
import { calAttrHash, calJsonHash, calMapHash, calNodeHash, calTextHash, chFunc } from './node_hash';
import { reformClass, reformEvent } from './reform';
import { camelcase, styleStr2Json, styleStr2Map, styleWithJsonForm } from './style';

test('equal nodes have equal hashes, and any change results in another hash', () => {
    expect([calTextHash(5), calTextHash(''), calJsonHash({}), calMapHash(new Map())]).toEqual([
        calTextHash('5'),
        0,
        0,
        0,
    ]);
    const hashes = ['div', 'img'].map((tag) => {
        const node = { tag, attrs: { id: 'a', 'w-did': 3 } as Record<string, unknown>, did: undefined, attrHash: 0 };
        // This must come before `calNodeHash`, which reads `attrHash`. It also moves "w-did" out
        // of the attributes, so only "id" is left.
        node.attrHash = calAttrHash(node);
        expect([node.did, Object.keys(node.attrs)]).toEqual([3, ['id']]);
        calNodeHash(node);
        // `childHash` has to start as undefined, since `chFunc` returns at once if it is set.
        const parent = { tag: 'div', children: [node], childHash: undefined };
        chFunc(parent);
        return parent.childHash;
    });
    expect(hashes[0]).not.toBe(hashes[1]);
});

test('both kinds of nodes accept texts and values', () => {
    const span = { tag: 'span', desc: { tag: 'span', content: '' } };
    withDesc.addText('a&#x42;&amp;lt;', span);
    withDesc.addJson({ a: 1 }, span);
    expect(withDesc.installText('&yen;', 7, span)).toEqual({ content: '¥', nodeHash: 7, hash: 7, str: '&yen;' });
    const box: Parameters<typeof flat.addText>[1] = { tag: 'div' };
    flat.addText('a', box);
    flat.addJson(2, box);
    expect([span.desc.content, box.children?.length, box.child]).toEqual([{ a: 1 }, 1, 2]);
    // Entities are decoded in a single pass: the "&lt;" that results from "&amp;lt;" is not
    // decoded again.
    expect(withDesc.convertEntity('&amp;lt;')).toBe('&lt;');
    expect(flat.toFun<(n: number) => string>(' (n) => _stringify(n) + _path', 'p')(5)).toBe('5p');
});

test('style texts become objects', () => {
    expect(styleStr2Json('width:10px; border-image-source : a.png')).toEqual({
        width: '10px',
        borderImageSource: 'a.png',
    });
    // Empty parts between hyphens are dropped, so "a--b-c" is read as a, b, c.
    expect([camelcase('left'), camelcase('a--b-c')]).toEqual(['left', 'aBC']);
    // "left" has no value and "3" has no name, so both are skipped.
    expect([...styleStr2Map('width: 10px; left:; :3')]).toEqual([['e8', '10px']]);
});

test('attributes of generated code move to fields of their own', () => {
    const pieces = ['before;', '$n.attrs["w-class"] = ', '"a b";', 'after;'];
    reformClass(pieces, 1, 3);
    // The new code goes into the first piece of the range and the second becomes empty, so the
    // indexes of later pieces stay valid.
    expect(pieces).toEqual(['before;', '$n.wclass = "a b";', '', 'after;']);
    const tap = ['$n.attrs["on-tap"] = "go(e)";'];
    reformEvent(tap, 0, 1);
    expect(tap[0]).toMatch(
        /^\$n\.event\["pointerclick"\] = "go\(e\)";\$n\.eventHash = _j\(\$n\.eventHash \|\| 0, \d+\);$/,
    );
    const style = ['$n.attrs["style"] = "width: 10px";'];
    styleWithJsonForm(style, 0, 1);
    expect(style[0]).toMatch(/^\$n\.style = \{"width":\[0,10\]\};\$n\.styleHash = \d+;\$n\.styleSize = 1;$/);
    // A block keeps the statements that compute `attrvalue`; only the assignment after them
    // changes.
    const block = ['{let attrvalue = it.a;', '$n.attrs["w-class"] = attrvalue;}'];
    reformClass(block, 0, 2);
    expect(block).toEqual(['{let attrvalue = it.a;$n.wclass = attrvalue;}', '']);
});
