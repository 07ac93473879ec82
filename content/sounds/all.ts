import { effects } from './effects';
import { level, soften, type Wave } from './kit';
import { nightMusic, schoolMusic } from './music';

/** Loudness of the music's loudest moments, and of the sounds that accompany an event. */
const NORMAL = 0.12;
/** Loudness of the sounds that play most often, such as at taps and payments. */
const FREQUENT = 0.08;
const frequent = ['button', 'bubble', 'incometips', 'money'];

/** Sounds that loop. */
export const loops = ['goschool', 'night', 'build'];

/** Every sound of the game, by the name of its file. */
export const sounds: Record<string, () => Wave> = {
    goschool: () => level(schoolMusic(), NORMAL),
    night: () => level(nightMusic(), NORMAL),
    ...Object.fromEntries(
        Object.entries(effects).map(([name, make]) => {
            const loudness = frequent.includes(name) ? FREQUENT : NORMAL;
            return [name, () => level(soften(make()), loudness)];
        }),
    ),
};
