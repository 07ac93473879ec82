import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { ParticleModelManage, type TakenEffect } from './particle_model_manage';

type Vector = ArrayLike<number>;

const items = new Map<string, TakenEffect>();
let shine: TakenEffect | undefined;

const take = (name: string, pos: Vector) => ParticleModelManage.recoveryPoolUsedModel(name, undefined, pos);
const recycle = (taken?: TakenEffect) => {
    if (taken) ParticleModelManage.recoveryPoolEndModel(taken.modelName, taken.recFlag);
};

/** Shows the lost item that the player has to find, with a glow. */
export const StageRewardModelManage = {
    showItem(name: string, pos: Vector): void {
        StageRewardModelManage.removeModel(name);
        shine = take(EFFECT_MODELNAME.eff_finditemshow, pos);
        const item = take(name, pos);
        if (item) items.set(name, item);
    },

    getModel: (name: string) => items.get(name),

    removeModel(name: string): void {
        recycle(shine);
        shine = undefined;
        recycle(items.get(name));
        items.delete(name);
    },
};
