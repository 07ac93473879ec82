import { effects } from './effects';
import { level, soften, type Wave } from './kit';
import { nightMusic, schoolMusic } from './music';

const MUSIC = 0.11;
const EFFECT = 0.2;
/** Heard with every touch. */
const TOUCH = 0.1;

/** They begin again at their end. */
export const loops = ['goschool', 'night', 'build'];

/** Every sound of the game, by the name of its file. Music stays behind what happens. */
export const sounds: Record<string, () => Wave> = {
    goschool: () => level(schoolMusic(), MUSIC),
    night: () => level(nightMusic(), MUSIC),
    ...Object.fromEntries(
        Object.entries(effects).map(([name, make]) => {
            const loudness = name === 'button' || name === 'bubble' ? TOUCH : EFFECT;
            return [name, () => level(soften(make()), loudness)];
        }),
    ),
};
