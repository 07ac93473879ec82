import { loadFlex } from 'engine/gui/shared/flex';
import { beforeAll, expect, test, vi } from 'vitest';
import { Document } from './document';

beforeAll(async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    await loadFlex();
});

test('a document lays its elements out and finds them again', () => {
    const document = new Document(1024, 1920, null);
    const list = document.createElement('div')!;
    const text = document.createElement('span')!;
    document.body.appendChild(list);
    list.appendChild(text);
    document.applyStyle(list.style, 'marginLeft', '20px').applyStyle(list.style, 'padding', '10px');
    document.applyStyle(text.style, 'fontSize', '20px');
    (text as unknown as { nodeValue: string }).nodeValue = '希望小学';
    expect(text.width).toBe(80);
    expect(list.width).toBe(100);
    document.render();
    expect(document.eventMgr.lookupEleByPointer(35, 15)).toBe(text);
    expect(document.eventMgr.lookupEleByPointer(25, 5)).toBe(list);
});
