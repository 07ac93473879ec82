import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { NpcType } from 'app_b/constant/npc_con';
import { SchoolScene } from 'app_b/constant/scene_data';
import { NpcDirectionC, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import {
    AnimationPlayCmdC,
    type AnimationRequest,
    CameraFollowTargetCmdC,
    EffectPlayCmdC,
    LastLoadSceneModelCmdC,
    NpcHideFlagShowCmdC,
    RecoveryPreModelCmdC,
    StageRewardStartCmdC,
    TipShowCmdC,
} from 'app_b/ecs/component/scene_fun_c';
import { ModelObjC } from 'app_b/ecs/component/scene_show_c';
import { BehaviorUseTime } from 'app_b/ecs/component/school_fun_c';
import { accordingUsedOrDormancySetEffect } from 'app_b/scene/behavior_node/nodeTree_tool';
import { UseNode } from 'app_b/scene/behavior_node/npc_node';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { AnimationManage } from 'app_b/scene/manage/preformed_animation_manage';
import { type Shown, Walkers } from 'app_b/scene/render/npcModel/walkers';
import { sceneCoordinateProjectionTransformation } from 'app_b/utils/scene_tool';
import { createMixTip } from 'app_b/utils/school_scene_show_tool';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { PositionC } from 'zu_common/scene/component/common';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import {
    type DestroyEvent,
    Entity,
    listenDestroy,
    listenModify,
    type ModifyEvent,
    type Multi,
    type World,
} from 'zu_utils/util/ecs';

/** Activities that show a progress bar. */
const TIMED_USES = ['paycost_used', 'shop_used', 'shujia_used'];
/** Animations of characters that move. */
const WALKS = new Set(['walk', 'run', 'take', 'escape']);
const CARRIES_MEAL = 'take';
/** Animations on seats behind the character's place. They play without a shadow: it would lie in front of the seat. */
const ON_SEATS_BEHIND = new Set(['play02', 'play03', 'shit']);
/** Share of the remaining distance that the camera moves per frame to follow a character. */
const FOLLOW = 0.14;

/** Applies positions, animations and effects from the simulation to the models. */
export class ModelShowSys {
    declare private world: World;
    declare private models: PreferbModelLibs;
    declare private index: PreferbEntytyIndex;
    declare private components: Multi<ModelObjC>;
    declare private positions: Multi<PositionC>;
    declare private walkers: Walkers;
    /** Students who are celebrating. */
    private readonly cheering = new Set<number>();

    setup(world: World) {
        this.world = world;
        this.models = world.single(PreferbModelLibs);
        this.index = world.single(PreferbEntytyIndex);
        this.components = world.fetchData(Entity, ModelObjC);
        this.positions = world.fetchData(Entity, PositionC);
        this.walkers = new Walkers(world.single(FrameTime), world.single(PauseSingle));
        this.walkers.onWalk = (uname, x, z) => this.follow(uname, x, z);
        SchoolScene.sceneStruct?.registerBeforeRenderCall(() => this.walkers.show());
    }

    // ---- positions

    @listenModify([Entity, PositionC])
    pos({ id }: ModifyEvent) {
        const shown = this.find(id);
        if (shown) this.walkers.move(id, shown, this.positions.get(id)!.value);
    }

    @listenModify([Entity, NpcDirectionC])
    npcToTurn({ id }: ModifyEvent) {
        const shown = this.find(id);
        const [x, , z] = this.world.fetchData(Entity, NpcDirectionC).get(id)?.value ?? [0, 0, 0];
        if (shown) this.walkers.turn(id, shown, x, z);
    }

    private find(eid: number): Shown | undefined {
        const uname = this.index.getUnameByEntry(eid);
        const node = uname && this.models.getTransformNodeByUname<TransformNode>(uname);
        return node ? { uname, node, model: this.components.get(eid)?.model } : undefined;
    }

    @listenDestroy([Entity, PositionC])
    gone({ id }: DestroyEvent) {
        this.walkers.forget(id);
        this.cheering.delete(id);
        this.world.single(AnimationPlayCmdC).latest.delete(id);
    }

    private follow(uname: string, x: number, z: number) {
        const camera = SchoolScene.camera as FreeCamera | undefined;
        if (!camera || uname !== this.world.single(CameraFollowTargetCmdC).uanme) return;
        const to = sceneCoordinateProjectionTransformation(x, z);
        camera.position.x += (to.x - camera.position.x) * FOLLOW;
        camera.position.z += (to.z - camera.position.z) * FOLLOW;
    }

    // ---- animations

    @listenModify(NpcHideFlagShowCmdC)
    hideNpc() {
        const { info } = this.world.single(NpcHideFlagShowCmdC);
        if (info) this.setShown(info.eid, info.state);
    }

    private setShown(eid: number, isShown: boolean) {
        const component = this.components.get(eid);
        component?.model?.setEnabled(isShown);
        component?.shadow?.setEnabled(isShown);
    }

    @listenModify(AnimationPlayCmdC)
    npcPlayAnima({ field }: ModifyEvent) {
        const command = this.world.single(AnimationPlayCmdC);
        const request = field === 'appointInfo' ? command.getAppoint() : command.getState();
        if (request) this.perform(request);
    }

    /** After the replay, repeats the last animation of each character, and hides characters who are at home. */
    @listenModify(LastLoadSceneModelCmdC)
    resumeAnimations() {
        for (const request of this.world.single(AnimationPlayCmdC).latest.values()) this.perform(request);
        this.resumeEffects();
        for (const [eid, { model }] of this.components.iter()) {
            if (!this.isAtHome(eid)) continue;
            // The pool shows a model as soon as its file has loaded, so hide it after that.
            model?.whenLoaded(() => this.setShown(eid, !this.isAtHome(eid)));
        }
    }

    /** Shows the effects of running activities, such as books and blackboards: the replay has shown none. */
    private resumeEffects() {
        for (const { tree } of this.world.fetchData(Entity, BehaviorC).iter().values()) {
            if (!(tree?.node instanceof UseNode)) continue;
            const { used, animationKey } = tree.node;
            accordingUsedOrDormancySetEffect(used, tree, animationKey, tree.nextTime - tree.frame.data.curTime);
        }
        for (const request of this.world.single(AnimationPlayCmdC).latest.values()) {
            if ('key' in request && request.key === CARRIES_MEAL) this.showEffect(request.entryId, 'eff_food');
        }
    }

    /**
     * Whether a character is at home, and so hidden. A snapshot doesn't contain this state, so it is derived: the
     * character is at one of the `nightStops` and doesn't walk.
     */
    private isAtHome(eid: number) {
        if (!this.world.fetchData(Entity, NpcTypeC).get(eid)) return false;
        const request = this.world.single(AnimationPlayCmdC).latest.get(eid);
        if (request && 'key' in request && WALKS.has(request.key)) return false;
        const [x, y, z] = this.positions.get(eid)!.value;
        const grid = HexUtil.getMGrid();
        const stops = grid?.searchWithKeyValue('typeId', 'nightStops') ?? [];
        const here = grid?.rayCasterTerrainIDWithWorldPos(x, y, z);
        return stops.some(({ terrainID }) => terrainID === here);
    }

    private perform(request: AnimationRequest) {
        const name =
            'key' in request ? request.key : AnimationManage.accordingNpcUsedStateLoadAnimationName(request.state);
        this.animate(request.entryId, name);
    }

    private animate(eid: number, name: string | undefined) {
        const type = this.world.fetchData(Entity, NpcTypeC).get(eid)?.ftype;
        const start = () => {
            const component = this.components.get(eid);
            AnimationManage.playAnimationByPreEid(eid, component, type, name);
            if (component?.model?.isEnabled) component.shadow?.setEnabled(!ON_SEATS_BEHIND.has(name ?? ''));
        };
        const shown = this.find(eid);
        // Walking animations start immediately. All others wait until the model has reached the character's place.
        const isLater = !!shown && !WALKS.has(name ?? '');
        if (shown) this.walkers.act(eid, shown, isLater ? start : undefined);
        if (!isLater) start();
    }

    @listenModify(StageRewardStartCmdC)
    stageRewardAnima() {
        const isStart = this.world.single(StageRewardStartCmdC).getInfo();
        const events = this.world.fetchSys('npcEventSys') as { findEventNpc?(): number[] } | null;
        const busy = new Set(events?.findEventNpc?.());
        const students = [...this.components.iter()]
            .map(([eid]) => eid)
            .filter(
                (eid) =>
                    this.world.fetchData(Entity, NpcTypeC).get(eid)?.ftype === NpcType.stu &&
                    !busy.has(eid) &&
                    (isStart || this.cheering.has(eid)),
            );
        const { latest } = this.world.single(AnimationPlayCmdC);
        for (const eid of students) {
            if (isStart) {
                this.cheering.add(eid);
                this.animate(eid, 'poss');
            } else {
                // The simulation has continued, so show the latest animation.
                this.perform(latest.get(eid) ?? { entryId: eid, key: 'idle' });
            }
        }
        if (!isStart) this.cheering.clear();
        if (students.length > 0) ParticleModelManage.showNpcTypeModel(isStart);
    }

    // ---- effects and labels

    @listenModify(RecoveryPreModelCmdC)
    recoveryModel() {
        const { eid, effName, shield } = this.world.single(RecoveryPreModelCmdC).getInfo();
        if (eid !== null) AnimationManage.recoveryNpcModelEffectByEid(this.components.get(eid), effName, shield);
    }

    @listenModify(EffectPlayCmdC)
    playeffect({ field }: ModifyEvent) {
        const command = this.world.single(EffectPlayCmdC);
        const play = this.effects[field as keyof typeof this.effects] as ((info: unknown) => void) | undefined;
        const info = command.getInfo(field as keyof typeof this.effects);
        if (info) play?.(info);
    }

    private readonly effects = {
        appointInfo: ({ entryId, key, effState }: NonNullable<EffectPlayCmdC['appointInfo']>) =>
            this.showEffect(entryId, key, null, effState),

        manageInfo: ({ entryId, npcType, state }: NonNullable<EffectPlayCmdC['manageInfo']>) => {
            const freeData = this.world.fetchData(Entity, NpcFreeDataC).get(entryId)?.getAllFreeData();
            // Stored in the worker's component, so that these effects end together with the worker's own.
            const component = this.components.get(entryId);
            for (const uname of AnimationManage.setNpcControlEffectUname(freeData ?? new Map(), npcType, state)) {
                AnimationManage.playEffectByPreUname(uname, component, this.models);
            }
        },

        stateInfo: ({ entryId, state, time }: NonNullable<EffectPlayCmdC['stateInfo']>) => {
            const usual = TIMED_USES.includes(state) ? this.world.single(BehaviorUseTime).getTime(state) : null;
            const duration = time ?? usual;
            for (const name of AnimationManage.accordingNpcUsedStateLoadEffectName(state) ?? []) {
                this.showEffect(entryId, name, duration && duration / 1000);
            }
        },

        interactInfo: ({ entryId, effState, modelName, tempArg }: NonNullable<EffectPlayCmdC['interactInfo']>) =>
            AnimationManage.playStuInteractTypeEff(
                entryId,
                this.components.get(entryId),
                this.models,
                effState,
                modelName,
                tempArg,
            ),
    };

    private showEffect(eid: number, name: string, seconds?: number | null, state?: string | null) {
        const component = this.components.get(eid);
        if (!component || component.waitRecovery.has(name)) return;
        AnimationManage.playNpcModelEffectByEid(eid, component, this.models, name, seconds, state);
    }

    @listenModify(TipShowCmdC)
    showTip() {
        const tip = this.world.single(TipShowCmdC).getInfo();
        const uname = tip && this.index.getUnameByEntry(tip.entryId);
        const node = uname && this.models.getTransformNodeByUname(uname);
        if (node) createMixTip(tip.type, { eid: uname, node }, tip.tips, tip.image, tip.sca, tip.color);
    }
}
