import type { IModelAnimOpt, ModelObj } from 'zu_babylon/model_obj';
import type { PnodeInstance } from 'zu_common/scene/component/scene_c';
import { ZUSYS } from 'zu_sys/index';
import { Component, writeNotify } from 'zu_utils/util/ecs';

const MODULE = 'app_b/ecs/component/scene_show_c';

/** Matches the names of parents. No character's model can be tapped except theirs and the sponsor's. */
export const stuParReg = /\w_teacher\d[23]/;
const moneyReg = /\w_money/;

interface AnimationRequest extends IModelAnimOpt {
    /** If it has entries, `palyAnima` does nothing. */
    orderList?: string[];
}

/** 3D model of an entity, and its effects. */
export class ModelObjC extends Component {
    /** Names of the animations, set once the model has loaded. Empty for a model with only one. */
    animaNameList: string[] = [];
    /** Names of the nodes that position effects: several for a character, one for a facility. */
    effList?: string[] | string;
    /** Ids of the effects that must be returned to their pools, by effect name. */
    waitRecovery = new Map<string, number>();

    constructor(
        public model?: ModelObj | null,
        instance?: PnodeInstance | null,
        severalEffects = false,
        playIdle = false,
        public shadow?: ModelObj | null,
    ) {
        super();
        if (instance) this.initEffect(instance, severalEffects);
        if (!model && !instance) {
            if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('加载模型错误');
            return;
        }
        model?.whenLoaded(() => this.modelLoaded(model, playIdle, instance?.uname));
    }

    initEffect(instance: PnodeInstance, severalEffects: boolean) {
        const nodes = instance.node?.childrenNode ?? [];
        this.effList = severalEffects
            ? nodes.map((node) => node.nodeName).filter((name) => name.includes('eff'))
            : nodes.find((node) => node.attrs.get('effects') === '1')?.nodeName;
    }

    setWaitRecovery(poolId: number, effName: string) {
        this.waitRecovery.set(effName, poolId);
    }

    clearWaitRecovery(effName?: string | null) {
        if (effName) this.waitRecovery.delete(effName);
        else this.waitRecovery.clear();
    }

    setAnimaInfo(request: AnimationRequest) {
        const { model } = this;
        model?.whenLoaded(() => {
            if (this.animaNameList.includes(request.animName)) this.palyAnima(model, request);
            else if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('动画名称错误', model.name, request);
        });
    }

    palyAnima(model: ModelObj, { animName, isLoop, speed = 1, endCall, orderList }: AnimationRequest) {
        if (!orderList?.length) model.setAnim({ animName, isLoop, speed, endCall: () => endCall?.() });
    }

    private modelLoaded(model: ModelObj, playIdle: boolean, uname?: string) {
        if (model.animationMap.size > 1) this.animaNameList = [...model.animationMap.keys()];
        if (playIdle) this.palyAnima(model, { animName: 'idle', isLoop: true });
        if (!uname || moneyReg.test(uname) || stuParReg.test(uname)) return;
        for (const mesh of model.rootImpl?.getChildMeshes() ?? []) mesh.isPickable = false;
    }
}

export class SceneShadowControlCmdC {
    @writeNotify _shadow = true;

    getShadow() {
        return this._shadow;
    }

    changeShadow(shadow: boolean) {
        if (shadow !== this._shadow) this._shadow = shadow;
    }
}

/** Changes the light to night or day (`LIGHT_TYPE`) within `time` game seconds. */
export class LightAnimationCmdC {
    time = 30;
    @writeNotify _state: number | null = null;

    setLight(type?: number | null, time = 30) {
        if (!type) return;
        this.time = time;
        this._state = type;
    }

    findLight() {
        return this._state;
    }
}
