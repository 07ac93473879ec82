/*
 * Turns rows of the animation and effect tables into animation requests on an entity's component
 * and into effects taken from the particle pools. Character effects first pass `findSpot`, which
 * settles parent, position and table row or refuses the request. Effects that have to be removed
 * later are recorded by name in the component's `waitRecovery`; that record blocks a second effect
 * of the same name and supplies the id for returning it. Day and night changes use the shared
 * `light` model, so `init` has to run before its animation can play.
 */
import { getMap } from 'app_a/util/cfg_map';
import { floatOperation } from 'app_a/util/tool';
import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import {
    getNeedAnimationSchoolState,
    getNpcControlEffectUnameKey,
    getStuSpecialList,
    npc_animation_cfg,
    npc_effect_cfg,
    preformed_animation_cfg,
} from 'app_b/cfg/preformed_animation_effect/animation_effect.struct';
import { SchoolScene } from 'app_b/constant/scene_data';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { DEFAULT_LIGHT_TIME, INIT_LIGHT_TIME, LIGHT_TYPE } from 'app_b/constant/school_con';
import type { NpcData } from 'app_b/ecs/component/npc_store_c';
import type { ModelObjC } from 'app_b/ecs/component/scene_show_c';
import { index } from 'app_b/ecs/utils/cfg_tool';
import type { Followed } from 'app_b/scene/render/model/render_model';
import {
    byEidgetRealPre,
    byEidgetRealUname,
    byNamegetRealEid,
    byNamegetRealPre,
    findNpcPreNodeEffectNode,
    findPreNodeEffectNode,
} from 'app_b/utils/school_scene_tool';
import type { IModelAnimOpt, ModelObj } from 'zu_babylon/model_obj';
import type { PnodeInstance } from 'zu_common/scene/component/scene_c';
import type { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { ZUSYS } from 'zu_sys/index';
import type { Multi } from 'zu_utils/util/ecs';
import { ParticleModelManage, type TakenEffect } from './particle_model_manage';

const MODULE = 'app_b/scene/manage/preformed_animation_manage';

const BAR = EFFECT_MODELNAME.eff_bar01;
const SHINE = [0.3, 0.3, 0.3];

/**
 * These lookups give undefined if the table or the row is missing, so callers test just the row.
 */
const movement = (name: string) => index(npc_animation_cfg, 'animaName', '_npcAnimationCfg_animaName')?.get(name);
const movementOf = (uname: string) => index(preformed_animation_cfg, 'preName', '_animationCfg_preName')?.get(uname);
const use = (state: string) => index(behavior_duration, 'cfgState', '_behaviorDuration_cfgState')?.get(state);
const effectOf = (name: string) => index(npc_effect_cfg, 'effName', '_npcEffectCfg_effName')?.get(name);

/**
 * Returns undefined so that a caller can log and leave in one statement.
 */
const refuse = (reason: string, detail?: unknown): undefined => {
    if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(reason, detail);
};

/**
 * A number is an entity id and is translated; a string already is the object's name.
 */
const unameOf = (target: number | string) => (typeof target === 'number' ? byEidgetRealUname(target) : target);
const isCarried = (name: string) => getStuSpecialList().includes(name);

/**
 * Returns the speed of the progress bar's second animation for a use of this duration. The other two take half a second
 * in total.
 */
const speedFor = (seconds?: number | null) =>
    seconds ? floatOperation(30, floatOperation(30 * seconds, 15, 'sub'), 'div') || 1 : 1;

/**
 * Set by `init`. While it is undefined, `playAllLightAnimation` skips the light's own animation
 * but still passes the change on to the scene.
 */
let light: ModelObj | undefined;

/** Returns where to show an effect of a character, or undefined if it can't be shown now. */
function findSpot(eid: number, component: ModelObjC | undefined, models: PreferbModelLibs, name: string) {
    // Id 0 counts as missing, like an absent component.
    if (!eid || !component) return refuse('实体id错误');
    if (!component.effList?.includes(name)) return refuse('不存在的特效节点', name);
    // `waitRecovery` holds one id per effect name. A second effect of that name would replace the
    // first one's id, which is needed to return it.
    if (component.waitRecovery.has(name)) return refuse('已有同名特效', name);
    const row = effectOf(name);
    if (!row) return refuse('特效模型配置错误', name);
    const instance = byEidgetRealPre(eid);
    const node = findNpcPreNodeEffectNode(instance, name);
    // Gives up without a log entry, unlike the checks above.
    if (!instance || !node) return undefined;
    // Effects in the special student list hang on the character's own model; the others hang on
    // the scene node found by the instance's name.
    const parent = isCarried(name) ? component.model : models.getTransformNodeByUname(instance.uname as string);
    return { parent: parent as Followed, pos: node.pos ?? [0, 0, 0], row, component };
}

/** Plays the animations and effects that the tables define for objects, characters and times of day. */
export const AnimationManage = {
    init(lightModel?: ModelObj) {
        light = lightModel;
    },

    // ---- movements

    /**
     * Plays the animations of objects that change with the school's state, such as doors in the morning and at night.
     */
    accordingSchoolStatePlayPreAnim(state: string, components: Multi<ModelObjC>): void {
        if (!getNeedAnimationSchoolState().includes(state)) return;
        for (const { preName, animaList, palyInfo } of getMap(preformed_animation_cfg)?.values() ?? []) {
            // `v` is an index into `animaList`: an entry with `k` equal to the state and `v` 1
            // plays the second animation. Index 0 is valid, which is why the next line compares
            // with undefined instead of testing for truth.
            const at = palyInfo?.find(({ k }) => k === state)?.v;
            const eid = at === undefined ? null : byNamegetRealEid(preName);
            if (eid !== null) {
                AnimationManage.playAnimationByPreEid(preName, components.get(eid), undefined, animaList[at!]);
            }
        }
    },

    // Plays the first animation in the object's row. Nothing happens if the object has no entity,
    // component or row.
    unlockSuccessPlayPreAnim(components: Multi<ModelObjC>, uname: string): void {
        const eid = byNamegetRealEid(uname);
        const component = eid === null ? undefined : components.get(eid);
        const name = movementOf(uname)?.animaList[0];
        if (component && name) AnimationManage.playAnimationByPreEid(uname, component, undefined, name);
    },

    /** Plays an animation. If `chained` (the type of a character) is set, the table defines which animation follows. */
    playAnimationByPreEid(
        target: number | string,
        component: ModelObjC | undefined,
        chained?: number,
        name?: string | null,
        speed = 1,
        endCall?: () => void,
    ): void {
        if (!component) return;
        const request: IModelAnimOpt = { animName: name ?? '', isLoop: false, speed };
        if (chained) {
            const row = name ? movement(name) : undefined;
            // A chained request needs a row in the movement table; without one the current
            // animation is left alone.
            if (!row) return;
            request.isLoop = row.isLoop;
            const next = row.nextAnimaName ? movement(row.nextAnimaName) : undefined;
            if (next) {
                // The follow-up is requested without an `endCall`, so a chain is one step long. It
                // also doesn't take over `speed`.
                request.endCall = () => component.setAnimaInfo({ animName: next.animaName, isLoop: next.isLoop });
            }
        } else if (!name) {
            // Without a name, the object's first animation in its table row is used, and without
            // that nothing is played.
            request.animName = movementOf(unameOf(target) ?? '')?.animaList[0] ?? '';
            if (!request.animName) return;
        }
        // Set last, so a caller's `endCall` replaces the one that would start the follow-up
        // animation.
        if (endCall) request.endCall = endCall;
        component.setAnimaInfo(request);
    },

    accordingNpcUsedStateLoadAnimationName: (state: string) => use(state)?.animaName || undefined,

    // An empty list also gives undefined, so callers need one test for "no effects".
    accordingNpcUsedStateLoadEffectName(state: string): string[] | undefined {
        const names = use(state)?.effectName;
        return names?.length ? names : undefined;
    },

    // ---- effects of characters

    playNpcModelEffectByEid(
        eid: number,
        component: ModelObjC | undefined,
        models: PreferbModelLibs,
        name: string,
        seconds?: number | null,
        state?: string | null,
    ): void {
        const spot = findSpot(eid, component, models, name);
        if (!spot) return;
        const { parent, pos, row } = spot;
        // Can be called without its object because it refers to `ParticleModelManage` by name and
        // not through `this`.
        const take = ParticleModelManage.recoveryPoolUsedModel;
        // Carried effects get an additional shine, 0.3 above the spot and at 0.3 of its size: a
        // spot at height 1 puts it at 1.3.
        if (isCarried(name)) take(EFFECT_MODELNAME.eff_shine, parent, [pos[0], pos[1] + 0.3, pos[2]], SHINE);
        // For 2 seconds the speed is 30 / (30 * 2 - 15), about 0.67; without a duration it is 1.
        const taken = take(name, parent, pos, null, state, undefined, speedFor(seconds));
        // The progress bar is recorded even if its row says `autoRecovery`, so that
        // `recoveryNpcModelEffectByEid` can remove it early.
        if (taken && (!row.autoRecovery || name === BAR)) spot.component.setWaitRecovery(taken.recFlag, name);
    },

    /** Shows an icon over a student. With `endsByItself`, the effect returns to the pool by itself. */
    playStuInteractTypeEff(
        eid: number,
        component: ModelObjC | undefined,
        models: PreferbModelLibs,
        state: string,
        name: string,
        endsByItself = false,
    ): void {
        const spot = findSpot(eid, component, models, name);
        if (!spot) return;
        const { parent, pos } = spot;
        const taken = ParticleModelManage.recoveryPoolUsedModel(
            name,
            parent,
            pos,
            null,
            state,
            undefined,
            undefined,
            endsByItself,
        );
        // A recorded name blocks further effects of that name until it is cleared, so an effect
        // that returns by itself is left out.
        if (taken && !endsByItself) spot.component.setWaitRecovery(taken.recFlag, name);
    },

    /** Removes the effect `name`. Without a name, removes the progress bar and all effects that aren't in `keep`. */
    recoveryNpcModelEffectByEid(component: ModelObjC | undefined, name?: string | null, keep?: string[] | null): void {
        // Loops over a copy because entries are cleared on the way. A missing component gives an
        // empty list, so the loop body can rely on it.
        for (const [shown, id] of [...(component?.waitRecovery ?? [])]) {
            // With the bar, A and B shown and `keep` holding A, the bar and B go. Listing the bar
            // in `keep` doesn't save it.
            const isRemoved = name ? shown === name : shown === BAR || !keep?.includes(shown);
            if (!isRemoved) continue;
            ParticleModelManage.recoveryPoolEndModel(shown, id);
            component!.clearWaitRecovery(shown);
        }
    },

    // ---- effects of things

    /** Returns the names of the boards and screens that a member of staff uses. */
    setNpcControlEffectUname: (freeData: NpcData, type: number, state: string): string[] =>
        getNpcControlEffectUnameKey()
            .filter(({ k, npcType, v }) => npcType === type && v === state && freeData.has(k))
            .map(({ k }) => freeData.get(k) as string),

    // Shows the object's own effect and records it on the component, so that a repeated call
    // returns undefined instead of adding a second one.
    playEffectByPreUname(
        target: number | string,
        component: ModelObjC | undefined,
        models: PreferbModelLibs,
    ): TakenEffect | undefined {
        const instance = byNamegetRealPre(unameOf(target) ?? '');
        const node = findPreNodeEffectNode(instance);
        if (!instance || (node && component?.waitRecovery.has(node.nodeName))) return undefined;
        const taken = AnimationManage.palyEffectModelByPreUname(instance, models);
        // `modelName` is the node's name, the same key that the check above looks up.
        if (taken) component?.setWaitRecovery(taken.recFlag, taken.modelName);
        return taken;
    },

    // The node's name doubles as the name of the effect pool. This only takes the effect;
    // recording it is left to the caller.
    palyEffectModelByPreUname(instance: PnodeInstance, models: PreferbModelLibs): TakenEffect | undefined {
        const node = findPreNodeEffectNode(instance);
        if (!node) return undefined;
        const parent = models.getTransformNodeByUname(instance.uname as string) as Followed;
        return ParticleModelManage.recoveryPoolUsedModel(node.nodeName, parent, node.pos);
    },

    // Names without an object in the school are skipped. The effects are neither recorded nor
    // returned.
    palyEffectModelByPreUnameList(models: PreferbModelLibs, unames: string[]): void {
        for (const uname of unames) {
            const instance = byNamegetRealPre(uname);
            if (instance) AnimationManage.palyEffectModelByPreUname(instance, models);
        }
    },

    // ---- day and night

    playAllLightAnimation(type: number | null = LIGHT_TYPE.night, seconds?: number): void {
        // The default covers an omitted type, whereas an explicit null means no change.
        if (!type) return;
        // A shorter duration plays faster: half of `INIT_LIGHT_TIME` gives speed 2. Without a
        // duration, `DEFAULT_LIGHT_TIME` itself serves as the speed.
        const speed = seconds ? INIT_LIGHT_TIME / seconds : DEFAULT_LIGHT_TIME;
        light?.setAnim({ animName: type === LIGHT_TYPE.night ? 'night' : 'day', isLoop: false, speed });
        SchoolScene.recycle?.diurnalVariation(type, seconds);
    },
};
