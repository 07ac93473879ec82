import { expect, test } from 'vitest';
import { Runs } from './runs';

test('a paragraph breaks between characters, but neither in words nor before closing punctuation', () => {
    const widget = new Runs();
    widget.props = { runs: ['快去', 'Wi-Fi教室', '，\n好吗？！'] };
    expect(widget.pieces.map(({ text, isHigh }) => (isHigh ? `*${text}` : text))).toEqual([
        '快',
        '去',
        '*Wi-Fi',
        '*教',
        '*室，',
        '\n',
        '好',
        '吗？！',
    ]);
});
