import { beforeEach, expect, it, vi } from 'vitest';
import { FakeApp } from '../app.fixture';

let app: FakeApp;

const newSound = async () => (await import('./audio.app')).createInnerAudioContext();

beforeEach(() => {
    vi.resetModules();
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    app = new FakeApp();
    app.answers['Audio.initAudio'] = [];
});

it('plays once the app has opened the sound and loaded its source', async () => {
    const sound = await newSound();
    await expect(sound.play()).rejects.toBe('not load');
    sound.src = 'a.mp3';
    await sound.play();
    await sound.seek(3);
    expect(app.calls).toEqual([['Audio.initAudio', 'a.mp3'], ['Audio.play'], ['Audio.seek', 3]]);
});

it('notifies all listeners of an event with one registration in the app', async () => {
    const sound = await newSound();
    const events: unknown[] = [];
    const first = (...values: unknown[]) => events.push(['first', ...values]);
    await sound.onEnded(first);
    await sound.onEnded((value) => events.push(['second', value]));
    await sound.onError((...failure) => events.push(failure));
    app.emit('Audio.registerEnded', 7, 8);
    await sound.offEnded(first);
    app.emit('Audio.registerEnded', 9);
    app.emit('Audio.registerError', { errMsg: 'no such file', errCode: '10003' });
    expect(events).toEqual([
        ['first', 7],
        ['second', 7],
        ['second', 9],
        ['no such file', 10003],
    ]);
    expect(app.calls).toEqual([['Audio.registerEnded'], ['Audio.registerError']]);
});

it('cannot be played after it was destroyed', async () => {
    const sound = await newSound();
    sound.src = 'a.mp3';
    await sound.play();
    await sound.destroy();
    expect(app.sent.slice(-2).map(({ call, objectId }) => [call, objectId])).toEqual([
        ['Audio.destroy', 1],
        ['Audio.close', 1],
    ]);
    await expect(sound.play()).rejects.toBe('Has Closed.');
});

it('rejects with the reason if a source cannot be played', async () => {
    app.failures['Audio.initAudio'] = 'unknown format';
    const sound = await newSound();
    sound.src = 'a.xyz';
    await expect(sound.play()).rejects.toBe('unknown format');
});
