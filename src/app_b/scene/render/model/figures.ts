import { ModelManager } from './model_manager';
import { RenderKind, RenderModel } from './render_model';

/** Names of people's animations by number. */
export const EModAction = [
    ...['attack', 'cook', 'drink', 'eat', 'escape', 'happy', 'hurt', 'idle', 'love', 'play01', 'play02', 'play03'],
    ...['play04', 'poss', 'run', 'shit', 'sit', 'sit01', 'sit02', 'sleep', 'take', 'wake', 'walk', 'work'],
];

const people = { accountant: 1, cook: 2, manager: 1, secretary: 1, student: 14, teacher: 9 };

/** Parts of rooms: walls, a door, and equipment of the canteen. */
const rooms = [
    ...['cla01wall', 'can01wall', 'fin01wall', 'gua01wall', 'hea01wall', 'ele01wall', 'cladoor'],
    ...['canitem01', 'canitem02', 'cancookben'].flatMap((name) => [name, `${name}_2`, `${name}_3`]),
];

/** A person or a part of a room, attached to a node. */
class RenderFigure extends RenderModel {
    override rdAnimation(action: number): void {
        this.model.setAnim({ animName: EModAction[action], isLoop: true });
    }
}

/** Registers people and parts of rooms, so that they can be attached to any node like effects. */
export function registerFigures(): void {
    const names = Object.entries(people).flatMap(([name, count]) =>
        Array.from({ length: count }, (_, i) => `mod_${name}${String(i + 1).padStart(2, '0')}`),
    );
    for (const name of [...names, ...rooms]) {
        const isPerson = name.startsWith('mod_');
        ModelManager.registKind(new RenderKind(name, isPerson ? 'mod/' : 'v2/', false, isPerson), RenderFigure);
    }
}
