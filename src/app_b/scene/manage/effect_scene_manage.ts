import { BezierCurveEase } from '@babylonjs/core/Animations/easing';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { notifyMsg } from 'app_a/util/notice';
import { EFFECT_SCENE_MODELTYPE } from 'app_b/constant/scene_data_con';
import { createCardAnimation, createMoveAnimation, playParticle } from 'app_b/utils/scene_tool';
import type { IModelOpt, ModelObj } from 'zu_babylon/model_obj';
import { popNew } from 'zu_gui/main';
import { ZUSYS } from 'zu_sys/index';
import { EffectScene, getEffectPoint } from './effect_scene';

const { COMPLETE, CELEBRATE, COLOUR_BAR, GOLD_BLAST, GOLD_TRAILING, CLOCK_BEAT, TREASURE } = EFFECT_SCENE_MODELTYPE;

type Done = () => void;

const MODULE = 'app_b/scene/manage/effect_scene_manage';
const MASK = 'app_c-effectMask-effectMask';
const HOLD_MS = 3000;
/** Z coordinate of the cards: closer to the camera than everything else. */
const CARDS_Z = -98;
const CARD = { rate: 30, frames: 10 };
const BELOW_CARDS = -4;
const PURSE = { x: 83, y: 67 };
const TRAIL = { rate: 30, frames: 30, lead: 100 };

const modelMap = new Map<string, ModelObj>();
const cardMap = new Map<string, ModelObj>();

const cover = (modelName: string, manual?: boolean, delay?: number) => popNew(MASK, { modelName, manual, delay });
const notifyEnd = () => notifyMsg('endEffect', true);

function pauseIfEmpty() {
    if (modelMap.size === 0 && cardMap.size === 0) EffectScene.pause();
}

/**
 * Ends an effect and the earlier ones in `before`, and removes the mask over the screens. Does nothing if `model` has
 * already been replaced or removed.
 */
function end(model: ModelObj, ...before: (ModelObj | undefined)[]) {
    if (modelMap.get(model.name) !== model) return;
    for (const own of [model, ...before]) {
        if (own && modelMap.get(own.name) === own) EffectSceneModelManage.resetModel(own.name);
    }
    pauseIfEmpty();
    notifyEnd();
}

/**
 * Loads an effect, replacing an earlier one of that name. Calls `ready` once it is loaded, unless it is removed first.
 */
function load(name: string, ready: (model: ModelObj) => void, options: IModelOpt = {}) {
    const scene = EffectScene.active();
    EffectSceneModelManage.resetModel(name);
    const model = scene.insertMesh(name, { path: `${name}/`, fileName: name, isEffect: true, ...options });
    modelMap.set(name, model);
    model.loadPromise?.catch(() => ZUSYS.Log.cc.error(MODULE) && ZUSYS.Log.log('load effect', name, 'error'));
    model.whenLoaded(ready);
    return model;
}

/**
 * Loads a celebration effect. If it fails or loads too slowly, ends it together with `before`, so that the game doesn't
 * wait.
 */
function celebrate(name: string, ready: (model: ModelObj) => void, options?: IModelOpt, before?: ModelObj) {
    const model = load(name, ready, options);
    model.ifLate(() => end(model, before));
    return model;
}

/** Plays an animation once, calls `done`, and then plays another one in a loop. */
function playThenLoop(model: ModelObj, animName: string, loop: string, done?: Done) {
    const endCall = () => {
        if (model.isDisposed) return;
        done?.();
        model.setAnim({ animName: loop, isLoop: true });
    };
    model.setAnim({ animName, endCall });
}

const endAfterHold = (model: ModelObj, before?: ModelObj) => setTimeout(end, HOLD_MS, model, before);

/** Callbacks for the end of the clock's closing animation; undefined while that isn't playing. */
let clockCallbacks: Done[] | undefined;

/** Plays effects over the screens. A repeated call restarts a celebration, but not the night clock. */
export const EffectSceneModelManage = {
    modelMap,
    cardMap,
    skipNightState: false,

    /** Celebrates the end of the principal's skill. */
    EndOfReward() {
        const ready = (model: ModelObj) => {
            cover(COMPLETE, true, 1500);
            playThenLoop(model, 'eff_wancheng', 'eff_wanchengcx', () => endAfterHold(model));
        };
        celebrate(COMPLETE, ready).setRotate([0, Math.PI, 0]);
    },

    /** Celebrates the principal's skill. */
    startReward() {
        const ready = (model: ModelObj) => {
            cover(CELEBRATE);
            const endCall = () => {
                if (!model.isDisposed) EffectSceneModelManage.showColourBar(CELEBRATE);
            };
            model.setAnim({ animName: CELEBRATE, endCall });
        };
        celebrate(CELEBRATE, ready, { particleAutoStart: true }).setRotate([0, Math.PI, 0]);
    },

    showColourBar(previous: string) {
        const before = modelMap.get(previous);
        const ready = (model: ModelObj) => {
            playParticle(model);
            endAfterHold(model, before);
        };
        celebrate(COLOUR_BAR, ready, {}, before);
    },

    /** Coins burst out and fly into the purse. */
    goldBlast() {
        const ready = (model: ModelObj) => {
            cover(GOLD_BLAST);
            playParticle(model, () => EffectSceneModelManage.goldTrailing(), TRAIL.lead);
        };
        celebrate(GOLD_BLAST, ready);
    },

    goldTrailing() {
        const blast = modelMap.get(GOLD_BLAST);
        const ready = (model: ModelObj) => {
            playParticle(model);
            const root = model.rootImpl!;
            const { x, y } = getEffectPoint(PURSE.x, PURSE.y);
            const flight = createMoveAnimation(
                'Trailing',
                root,
                root.position.clone(),
                new Vector3(x, y, 0),
                TRAIL.rate,
                TRAIL.frames,
                false,
                new BezierCurveEase(0.01, 0.45, 0.37, 1),
            );
            root.getScene().beginDirectAnimation(root, [flight], 0, TRAIL.frames, false, 1, () => end(model, blast));
        };
        celebrate(GOLD_TRAILING, ready, {}, blast);
    },

    /** Shows the clock of a skipped night until `clearClock`. */
    clockbeat(started?: Done) {
        if (EffectSceneModelManage.skipNightState) return;
        EffectSceneModelManage.skipNightState = true;
        const model = load(CLOCK_BEAT, () => playThenLoop(model, 'eff_tgywkt', 'eff_tgywcx', started), {
            particleAutoStart: true,
        });
        model.setRotate([0, Math.PI, 0]);
    },

    clearClock(done: Done = () => {}) {
        const model = modelMap.get(CLOCK_BEAT);
        if (!model) {
            EffectSceneModelManage.skipNightState = false;
            done();
            return;
        }
        if (clockCallbacks) {
            clockCallbacks.push(done);
            return;
        }
        const callbacks = [done];
        clockCallbacks = callbacks;
        const endCall = () => {
            clockCallbacks = undefined;
            EffectSceneModelManage.resetModel(CLOCK_BEAT);
            EffectSceneModelManage.skipNightState = false;
            pauseIfEmpty();
            for (const call of callbacks) call();
        };
        if (model.isLoaded) model.setAnim({ animName: 'eff_tgywbt', endCall });
        else endCall();
    },

    // ---- the wishing pool's chest and cards

    createTreasure(done?: Done) {
        const model = load(TREASURE, () => playThenLoop(model, TREASURE, `${TREASURE}_idle`, done));
        model.setPosition([0, BELOW_CARDS, 0]);
    },

    clickTreasure(done?: Done) {
        const model = modelMap.get(TREASURE);
        if (!model?.isLoaded) return;
        playThenLoop(model, `${TREASURE}_open`, `${TREASURE}_open_idle`);
        done?.();
    },

    idleTreasure() {
        modelMap.get(TREASURE)?.setAnim({ animName: `${TREASURE}_idle`, isLoop: true });
    },

    /** Shows a card with this image, which flies to a position on the screen. */
    createCardAnim(x: number, y: number, name: string, index = 0, image = '', done?: Done) {
        const key = `CardModel${index}`;
        EffectSceneModelManage.destoryCardEff(key);
        const model = EffectScene.active().insertMesh(name, {
            path: `${name}/`,
            fileName: name,
            isEffect: true,
            particleAutoStart: true,
            imageSolts: [[`texture${index}`, 0, `../../images/${image}.png`, true]],
        });
        cardMap.set(key, model);
        const fly = () => {
            const to = getEffectPoint(x, y);
            const from = new Vector3(0, -5, CARDS_Z);
            const target = new Vector3(to.x, to.y, CARDS_Z);
            createCardAnimation('ShowCard', model, from, target, CARD.rate, CARD.frames, false, done).start();
        };
        model.whenLoaded(fly);
        model.ifLate(() => done?.());
    },

    /** Turns a card over. A rare one keeps shining. */
    showCardAnim(key: string, isRare = true) {
        const model = cardMap.get(key);
        const open = `${EFFECT_SCENE_MODELTYPE.FLOP}_open`;
        if (isRare && model) playThenLoop(model, open, `${open}_idle`);
        else model?.setAnim({ animName: open });
    },

    closeCardAnim(x: number, y: number, key: string, done?: Done) {
        const model = cardMap.get(key);
        if (!model?.rootImpl) return;
        const to = getEffectPoint(x, y);
        const target = new Vector3(to.x, to.y, CARDS_Z);
        const from = model.rootImpl.position.clone();
        createCardAnimation('CloseCard', model, from, target, CARD.rate, CARD.frames, true, done).start();
    },

    /** Removes one card, or all if there is no key. */
    destoryCardEff(key?: string) {
        for (const name of key ? [key] : [...cardMap.keys()]) {
            cardMap.get(name)?.dispose();
            cardMap.delete(name);
        }
        if (!key) pauseIfEmpty();
    },

    // ---- removing effects

    clearModel() {
        for (const map of [modelMap, cardMap]) {
            const models = [...map.values()];
            map.clear();
            for (const model of models) model.dispose();
        }
    },

    resetModel(name: string) {
        const model = modelMap.get(name);
        // Remove the entry first, because `dispose` runs the callback of the model's animation.
        modelMap.delete(name);
        model?.dispose();
    },

    removeModel(name: string) {
        if (modelMap.has(name) && ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('delete model ', name);
        EffectSceneModelManage.resetModel(name);
    },
};
