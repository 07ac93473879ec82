import { notifyMsg } from 'app_a/util/notice';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';
import type { ChatMsg } from './msg';

const BARRAGE = 'app_c-msg-msg';
const say = (des: string) => notifyMsg('msg', { des, idx: '01' });

test('shows up to eight lines, each in a lane of its own until it has left the screen', async () => {
    const { show, texts } = await openScreenStage(BARRAGE);
    say('nobody listens');
    const barrage = show(BARRAGE) as ChatMsg;
    expect(texts(barrage)).toEqual([]);
    for (let i = 0; i < 9; i++) say(`line ${i}`);
    const lines = barrage.props.msgList;
    expect(lines.map((line) => line?.msg)).toEqual(Array.from({ length: 8 }, (_, i) => `line ${i}`));
    expect(new Set(lines.map((line) => line?.top)).size).toBe(8);
    notifyMsg('barrageAnimEnd', 3);
    expect(texts(barrage)).toHaveLength(7);
    say('again');
    expect(barrage.props.msgList[3]?.msg).toBe('again');
});
