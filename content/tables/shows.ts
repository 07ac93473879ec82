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

/** Effects that are hidden while the students celebrate: small signs over heads would spoil the view. */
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

/** Effects that end by themselves. The others stay until they are removed. */
const oneShot = /^eff_(money|shine|biaoqing|jingxing|bar01|dianji_\w+)$/;

const onPeople = rows(
    npc_effect_cfg,
    counted(Object.keys(effectSpots).map((effName) => ({ effName, autoRecovery: oneShot.test(effName) }))),
    { npcType: 0 },
);

/** Animations, each with its successor. Without one, the animation loops until another is started. */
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

const doorNames = doorAniamPreNameList().flatMap((name) => [...new Set([name, name.replace('door01', 'door02')])]);
/** Doors open in the morning and close at night. The door of a new room opens when the room is finished. */
const doors = rows(preformed_animation_cfg, counted(doorNames.map((preName) => ({ preName }))), {
    animaList: ['open', 'close'],
    palyInfo: [
        { k: 'enter_school', v: 0 },
        { k: 'night', v: 1 },
    ],
});

export const showTables = [pools, onPeople, animations, doors];
