import { LIGHT_TYPE, LIGHTCLOSE, LIGHTOPEN, SHADOWCLOSE, SHADOWOPEN } from 'app_b/constant/school_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcDirectionC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { LastLoadSceneModelCmdC, LoadSceneModelRenderCmdC, PreExtModelShowCmdC } from 'app_b/ecs/component/scene_fun_c';
import { ModelObjC, SceneShadowControlCmdC } from 'app_b/ecs/component/scene_show_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { AnimationManage } from 'app_b/scene/manage/preformed_animation_manage';
import { RecruitNpcManage } from 'app_b/scene/manage/recruit_npc_manage';
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { findPreRealModel, npcShadowModle } from 'app_b/utils/school_scene_show_tool';
import type { ModelObj } from 'zu_babylon/model_obj';
import { PositionC } from 'zu_common/scene/component/common';
import { type PnodeInstance, PreferbEntytyIndex, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import {
    CreateSceneModelsTreeCmd,
    CreateTransfomNodeTreeCmd,
    PreferbModelLibs,
} from 'zu_common/scene_show/component/scene_show_c';
import { Entity, listenModify, type Multi, type World } from 'zu_utils/util/ecs';

/** Creates the school's models after the replay. Adds `ModelObjC` components, also for nodes that appear later. */
export class LoadShowSys {
    declare private world: World;
    declare private models: PreferbModelLibs;
    declare private tree: SceneNodeTree;
    declare private index: PreferbEntytyIndex;
    declare private components: Multi<ModelObjC>;

    setup(world: World) {
        this.world = world;
        this.models = world.single(PreferbModelLibs);
        this.tree = world.single(SceneNodeTree);
        this.index = world.single(PreferbEntytyIndex);
        this.components = world.fetchData(Entity, ModelObjC);
    }

    @listenModify(LoadSceneModelRenderCmdC)
    firstLoadScene() {
        this.world.single(CreateTransfomNodeTreeCmd).create = true;
        this.world.single(CreateSceneModelsTreeCmd).create = true;
    }

    @listenModify(LastLoadSceneModelCmdC)
    lastLoadScene() {
        const { tipsList } = this.world.single(DecorationStoreC).info;
        AnimationManage.palyEffectModelByPreUnameList(this.models, [...tipsList]);
        ParticleModelManage.initLoad(this.models);
        RecruitNpcManage.initLoadTips(
            this.models.recyclePool as RecyclePool,
            this.world.single(NpcStoreC),
            this.world.single(ClassroomBindStoreC),
        );
        for (const instance of this.tree.get().values()) this.addComponent(instance);
        this.placeCharacters();
        this.showHour();
    }

    /** Sets the light for the current time of day, without a transition, and opens or closes the doors. */
    private showHour() {
        const { ter, sec } = this.world.single(TimelineC).schoolTimeInfo;
        // In the first term, doors stay open at night.
        const isClosed = ter > 1 && this.world.single(GlobalSchoolState).get() === 'night';
        AnimationManage.accordingSchoolStatePlayPreAnim(isClosed ? 'night' : 'enter_school', this.components);
        const isNight = sec >= LIGHTOPEN || sec < LIGHTCLOSE;
        AnimationManage.playAllLightAnimation(isNight ? LIGHT_TYPE.night : LIGHT_TYPE.day, 0.01);
        this.world.single(SceneShadowControlCmdC)._shadow = sec >= SHADOWOPEN && sec < SHADOWCLOSE;
    }

    private placeCharacters() {
        const positions = this.world.fetchData(Entity, PositionC);
        const directions = this.world.fetchData(Entity, NpcDirectionC);
        for (const [eid] of this.world.fetchData(Entity, NpcTypeC).iter()) {
            positions.modifyEvent(eid, 'value');
            directions.modifyEvent(eid, 'value');
        }
    }

    @listenModify(SpriteCmd)
    addNewPreCmd() {
        this.world.single(PreExtModelShowCmdC).uname = this.world.single(SpriteCmd).value?.uname;
    }

    @listenModify(PreExtModelShowCmdC)
    creatNpcShow() {
        const { uname } = this.world.single(PreExtModelShowCmdC);
        const instance = uname ? this.tree.getPreferObjByName(uname) : undefined;
        if (instance) this.addWithChildren(instance);
    }

    /** Adds components for an instance and its children, such as the doors of a room. */
    private addWithChildren(instance: PnodeInstance) {
        this.addComponent(instance);
        for (const child of instance.children) this.addWithChildren(child);
    }

    private addComponent(instance: PnodeInstance) {
        const { uname, node } = instance;
        const eid = uname ? this.index.getEntryByUname(uname) : undefined;
        if (!uname || !node || eid === undefined) return;
        const component = this.makeComponent(instance, uname, node.attrs);
        if (component) this.components.insert(eid, component);
    }

    private makeComponent(instance: PnodeInstance, uname: string, attrs: Map<string, string>) {
        const model = () => findPreRealModel(instance, this.models);
        if (attrs.get('animation') && !uname.includes('light')) return new ModelObjC(model(), instance);
        if (attrs.get('effects')) return new ModelObjC(null, instance);
        if (Number.isNaN(Number.parseInt(attrs.get('npcType') ?? '', 10))) return undefined;
        const shadow = npcShadowModle(instance, this.models) as ModelObj | undefined;
        return new ModelObjC(model(), instance, true, true, shadow);
    }
}
