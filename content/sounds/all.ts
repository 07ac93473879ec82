import { effects } from './effects';
import { level, soften, type Wave } from './kit';
import { nightMusic, schoolMusic } from './music';

const MUSIC = 0.2;
const EFFECT = 0.16;
/** For frequent, high-pitched sounds: small speakers play them at full strength, but hardly any bass. */
const FREQUENT = 0.1;
const frequent = ['button', 'bubble', 'incometips', 'money'];

/** They begin again at their end. */
export const loops = ['goschool', 'night', 'build'];

/** Every sound of the game, by the name of its file. Music stays behind what happens. */
export const sounds: Record<string, () => Wave> = {
    goschool: () => level(schoolMusic(), MUSIC),
    night: () => level(nightMusic(), MUSIC),
    ...Object.fromEntries(
        Object.entries(effects).map(([name, make]) => {
            const loudness = frequent.includes(name) ? FREQUENT : EFFECT;
            return [name, () => level(soften(make()), loudness)];
        }),
    ),
};
