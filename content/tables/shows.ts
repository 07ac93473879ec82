import { effect_model_lib } from 'app_b/cfg/particle_effect_pool/particle_effect_model.struct';
import {
    doorAniamPreNameList,
    npc_animation_cfg,
    npc_effect_cfg,
    preformed_animation_cfg,
} from 'app_b/cfg/preformed_animation_effect/animation_effect.struct';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { effectSpots } from 'content/prefabs/people';
import { counted, rows } from './rows';

/** Small signs over heads would spoil the picture in which the whole school cheers. */
const hiddenWhileCheering = /^eff_(tishi|dianji|biaoqing|bar01|shuijiao|money)$/;

const pools = rows(
    effect_model_lib,
    counted(
        Object.values(EFFECT_MODELNAME).map((modelName) => ({
            modelName,
            isHide: hiddenWhileCheering.test(modelName),
        })),
    ),
);

/** These end by themselves; the others stay until they are taken back. */
const oneShot = /^eff_(money|shine|biaoqing|jingxing|bar01|dianji_\w+)$/;

const onPeople = rows(
    npc_effect_cfg,
    counted(Object.keys(effectSpots).map((effName) => ({ effName, autoRecovery: oneShot.test(effName) }))),
    { npcType: 0 },
);

/** [name, what follows]: a movement without a follower goes on until the next one. */
const movements: [name: string, next?: string][] = [
    ['idle'],
    ['walk'],
    ['run'],
    ['take'],
    ['escape'],
    ['sit'],
    ['sit01'],
    ['sit02'],
    ['eat'],
    ['drink'],
    ['shit'],
    ['work'],
    ['cook'],
    ['sleep'],
    ['hurt'],
    ['love'],
    ['poss'],
    ['play01'],
    ['play02'],
    ['play03'],
    ['play04'],
    ['attack'],
    ['happy', 'idle'],
    ['wake', 'idle'],
];

const animations = rows(
    npc_animation_cfg,
    counted(movements.map(([animaName, next = '']) => ({ animaName, isLoop: !next, nextAnimaName: next }))),
);

/** Open in the morning, closed at night. A new room opens its door at once. */
const doorNames = doorAniamPreNameList().flatMap((name) => [...new Set([name, name.replace('door01', 'door02')])]);
const doors = rows(preformed_animation_cfg, counted(doorNames.map((preName) => ({ preName }))), {
    animaList: ['open', 'close'],
    palyInfo: [
        { k: 'enter_school', v: 0 },
        { k: 'night', v: 1 },
    ],
});

export const showTables = [pools, onPeople, animations, doors];
