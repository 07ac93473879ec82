import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { effect_model_lib } from 'app_b/cfg/particle_effect_pool/particle_effect_model.struct';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { effectForms } from 'app_b/scene/render/effect/effects';
import type { Followed, RenderModel } from 'app_b/scene/render/model/render_model';
import { byNamegetRealPre, findNpcPreNodeEffectNode } from 'app_b/utils/school_scene_tool';
import { PauseSingle } from 'zu_common/scene/single/global';
import type { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { MUSICPATH, MusicManage } from './music_manage';

type Vector = ArrayLike<number>;

/** An effect in use. Its name and `recFlag` are needed to return it. */
export interface TakenEffect {
    model: RenderModel;
    recFlag: number;
    modelName: string;
}

const known = new Set<string>(Object.values(EFFECT_MODELNAME));
/** Effects that play only once. */
const passing = new Set(Object.entries(effectForms).flatMap(([name, { play }]) => (play === 'once' ? [name] : [])));
/** Maximum number of short effects of one name while time runs faster, since each costs time to draw. */
const MAX_AT_ONCE = 16;
const isFastForward = () => (save_con.world?.fetchSingle(PauseSingle)?.data.speedRate ?? 1) !== 1;

/** All effects of one name that are in use, shown or hidden. */
export class RecoveryPool {
    /** Replaced by the game once the scene has its pool. */
    static getRecyclePool: () => RecyclePool | undefined = () => undefined;

    private readonly recycle = RecoveryPool.getRecyclePool();
    private readonly endsByItself = passing.has(this.modelName);

    constructor(
        readonly modelName: string,
        readonly isHide: boolean,
    ) {}

    get modelList(): ReadonlyMap<number, RenderModel> {
        return this.recycle?.renderModelManage.modelsOf(this.modelName) ?? new Map();
    }

    used(parent: Followed, option?: unknown, speed?: number, autoReturn?: boolean): TakenEffect | undefined {
        const { modelName } = this;
        if (!known.has(modelName)) {
            console.warn('load optimize model way error', modelName);
            return undefined;
        }
        if (this.endsByItself && this.modelList.size >= MAX_AT_ONCE && isFastForward()) return undefined;
        const model = this.recycle?.renderModelManage.getRenderModel(modelName, parent, option, speed, autoReturn);
        if (model) return { model, recFlag: model.rdIndex, modelName };
        console.warn('useRecoveryPool TakeModel not RenderModel');
        return undefined;
    }

    recovery(id: number): void {
        const { modelName } = this;
        if (known.has(modelName)) this.recycle?.renderModelManage.recycleRenderModel(id, modelName);
        else console.warn('recovery optimize model way error', modelName);
    }

    showTypeModel(hide: boolean): void {
        for (const model of this.modelList.values()) model.rdEnable(!hide);
    }
}

const pools = new Map<string, RecoveryPool>();
const TILL: Vector = [5.4, 2.5, -13.5];
const GARDEN = 'school01$par01';

/** The school's small effects, by their names. */
export const ParticleModelManage = {
    init() {
        for (const { modelName, isHide } of getMap(effect_model_lib)?.values() ?? []) {
            pools.set(modelName, new RecoveryPool(modelName, isHide));
        }
    },

    /**
     * Shows an effect on a node, or at a position in the school. The caller must return it to the pool, unless it
     * returns by itself.
     */
    recoveryPoolUsedModel(
        name: string,
        parent?: Followed,
        pos?: Vector | null,
        sca?: Vector | null,
        state?: string | null,
        option?: unknown,
        speed?: number,
        autoReturn = false,
        rotate?: Vector | null,
    ): TakenEffect | undefined {
        const taken = pools.get(name)?.used(parent, option, speed, autoReturn);
        if (!taken) return undefined;
        const { model } = taken;
        if (pos) model.rdPosition(pos[0], pos[1], pos[2]);
        if (sca) model.rdScaling(sca[0], sca[1], sca[2]);
        if (rotate) model.rdRotation(rotate[0], rotate[1], rotate[2]);
        if (state) model.rdState(state);
        return taken;
    },

    /** Shows an effect on an object in the school. `pos` or the object's node `nodeName` can set its place there. */
    accordingParentLoadModel(
        uname: string,
        name: string,
        models: PreferbModelLibs,
        nodeName?: string | null,
        pos?: Vector | null,
        rotate?: Vector | null,
        sca?: Vector | null,
        state?: string | null,
    ): TakenEffect | undefined {
        const instance = byNamegetRealPre(uname);
        if (!instance) return undefined;
        const place = pos ?? (nodeName ? findNpcPreNodeEffectNode(instance, nodeName)?.pos : undefined);
        const parent = models.getTransformNodeByUname(instance.uname as string) as Followed;
        return ParticleModelManage.recoveryPoolUsedModel(
            name,
            parent,
            place,
            sca,
            state,
            undefined,
            undefined,
            false,
            rotate,
        );
    },

    recoveryPoolEndModel(name: string, id: number): void {
        pools.get(name)?.recovery(id);
    },

    recoveryPoolModelByParent(name: string, parentName: string): { id: number; pos: number[] } | undefined {
        for (const [id, model] of pools.get(name)?.modelList ?? []) {
            if (model.parentName === parentName) return { id, pos: model.rdgetPosition() };
        }
        return undefined;
    },

    /** Hides all effects of a name, or shows them again. */
    showTypeModel(name: string, hide = true): void {
        pools.get(name)?.showTypeModel(hide);
    },

    /** Hides the effects marked `isHide`, such as signs over heads, or shows them again. */
    showNpcTypeModel(hide = true): void {
        for (const pool of pools.values()) if (pool.isHide) pool.showTypeModel(hide);
    },

    /** Shows the sparkle of the wishing garden, if the garden is built. */
    initLoad(models: PreferbModelLibs): void {
        const { eff_sce01 } = EFFECT_MODELNAME;
        if (pools.get(eff_sce01)?.modelList.size) return;
        ParticleModelManage.accordingParentLoadModel(GARDEN, eff_sce01, models);
    },

    /** Plays the effect of emptying the till. */
    goldCollect(): void {
        ParticleModelManage.recoveryPoolUsedModel(EFFECT_MODELNAME.eff_money, undefined, TILL);
        MusicManage.playSound(MUSICPATH.MONEY);
    },

    /** Shows the coin that is tapped to empty the till. */
    goldFloat(): void {
        ParticleModelManage.recoveryPoolUsedModel(EFFECT_MODELNAME.eff_money01);
    },

    fightingModel(pos: Vector = TILL): void {
        ParticleModelManage.recoveryPoolUsedModel(EFFECT_MODELNAME.eff_dadouyanwu, undefined, pos);
    },
};
