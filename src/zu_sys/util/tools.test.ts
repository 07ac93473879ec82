/*
 * Checks small helpers that the other modules build on: names and patterns of files, UTF-8 without
 * the host's codecs, log levels, the list of files and events. Log, `Depend` and the event
 * listeners keep their state in the module, so within a test the order of calls matters: a later
 * `Log.set` or `Depend.Extend` changes what the lines after it see.
 */
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { addListener, dispatchEvent, removeListener } from '../native/base/event';
import { BaseTools } from './base_tools';
import { Depend } from './depend';
import * as Log from './log';
import { fullName } from './names';
import { plainDecode, plainEncode, utf8Decode, utf8Encode } from './utf8';

describe('names', () => {
    it.each([
        ['../util/log', 'zu_sys/setup/main', 'zu_sys/util/log'],
        ['./env', 'zu_sys/util/screen_adapter', 'zu_sys/util/env'],
        ['./a', 'folder/', 'folder/a'],
        ['../../../a', 'one/two/three', 'a'],
        ['./a', '', 'a'],
        ['other/a', 'one/two', 'other/a'],
    ])('%s from %s is %s', (name, base, full) => expect(fullName(name, base)).toBe(full));

    it('splits file names', () => {
        expect(BaseTools.fileSuffix('ui/a.60.png')).toBe('png');
        expect(BaseTools.fileBasename('ui/a.60.png')).toBe('a.60');
        // The pseudo suffix starts after the first dot of the file's name. The dot in the folder
        // `ui.x` must not count.
        expect(BaseTools.filePseudoSuffix('ui.x/a.cfg.json')).toBe('cfg.json');
        expect(BaseTools.filePseudoSuffix('cfg.json')).toBe('json');
        expect(BaseTools.filePseudoSuffix('json')).toBe('');
    });

    // `**` may span several folders or none, a single `*` stays within one folder, and a dot
    // stands for itself.
    it.each([
        ['zu_gui/**/*', 'zu_gui/main', true],
        ['zu_gui/**/*', 'zu_gui/ui/list/list', true],
        ['zu_*/**', 'zu_sys/util/env', true],
        ['zu_*/**', 'app_a/util/env', false],
        ['a/*.png', 'a/b/c.png', false],
        ['a.b', 'aXb', false],
    ])('pattern %s on %s: %s', (glob, path, isFit) => expect(BaseTools.pattern(glob).test(path)).toBe(isFit));
});

describe('text as bytes', () => {
    // This unit yields whole code points beyond ASCII too, but no lone surrogates. Those get their
    // own check below.
    const text = fc.string({ unit: 'binary' });

    it('is the same with the codecs of the host and without', () => {
        fc.assert(
            fc.property(text, (value) => {
                expect(plainEncode(value)).toEqual(utf8Encode(value));
                expect(plainDecode(utf8Encode(value))).toBe(value);
            }),
        );
        // The escape takes four digits, so this is a lone high surrogate followed by the letter a.
        // The surrogate becomes the three bytes of U+FFFD, and the letter must survive as 0x61.
        expect(plainEncode('\ud83da')).toEqual(new Uint8Array([0xef, 0xbf, 0xbd, 0x61]));
        // 0xc3 announces one more byte, but the input ends there.
        expect(() => plainDecode(new Uint8Array([0xc3]))).toThrow('invalid utf8');
        expect([utf8Decode(null), utf8Encode('').length]).toEqual(['', 0]);
    });
});

describe('the log', () => {
    it('prints the levels that the last matching pattern allows, but none below the minimum', () => {
        Log.init({ 'zu_*/**': Log.LogLevel.info, 'app_*/**': Log.LogLevel.debug });
        expect(Log.cc.info('zu_sys/a')).toBe(true);
        expect(Log.cc.debug('app_a/a')).toBe(false);
        // No pattern matches this name, so not even errors are printed.
        expect(Log.cc.error('elsewhere/a')).toBe(false);
        expect(Log.cc.error()).toBe(false);
        Log.set('zu_sys/**', Log.LogLevel.error);
        expect(Log.cc.info('zu_sys/a')).toBe(false);
    });
});

describe('the list of files', () => {
    it('finds files, folders with their total size, and images by their name without suffix', () => {
        const list: [string, number, string, null][] = [
            ['a/b/c/x.png', 5, 's1', null],
            ['top.json', 2, 's2', null],
            ['/lead.json', 1, 's3', null],
            ['a/b/icon[2].png', 3, 's4', null],
        ];
        Depend.Init(list);
        expect(Depend.getFile('a/b/c/x.png')).toMatchObject({ size: 5, sign: 's1', suffix: 'png' });
        // The root holds 5 + 2 + 1 + 3 = 11. `a/` and `a/b/` both hold 5 + 3 = 8, as sizes are
        // added to each folder above a file.
        expect(['', 'a/', 'a/b/', 'a/b/c/'].map((path) => Depend.getDir(path)!.size)).toEqual([11, 8, 8, 5]);
        expect(Depend.getDir('')!.children.map(({ path }) => path)).toEqual(['a/']);
        expect(Depend.getDir('a')).toBeUndefined();
        expect(Depend.queryRuntimeFullName('a/b/icon')).toBe('a/b/icon[2].png');
        Depend.Extend([['a/b/c/x.astc.ktx', 4, 's5', null]]);
        // The added file has the same name without suffix as `x.png`, and the later entry wins.
        expect(Depend.queryRuntimeFullName(Depend.getPureResPath('a/b/c/x.png'))).toBe('a/b/c/x.astc.ktx');
        expect(Depend.getPureResPath('ui/a.60.png')).toBe('ui/a.60');
    });
});

it('notifies every listener of an event, even if one removes itself', () => {
    const events: string[] = [];
    // Removing a listener during the dispatch must not make the loop skip the one after it.
    const once = () => {
        events.push('once');
        removeListener('tap', once);
    };
    addListener('tap', once);
    addListener('tap', () => events.push('always'));
    dispatchEvent('tap', null);
    dispatchEvent('tap', null);
    expect(events).toEqual(['once', 'always', 'always']);
});
