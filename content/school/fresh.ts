import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import type { World } from 'zu_utils/util/ecs';

/** Starts a new school on its first morning, with all guides marked as finished. */
export function beginUnguided(world: World) {
    beginNewSchool(world);
    const guide = world.single(NewBieStepStorC);
    const flyers = { flyAd: true, clickFlyAd: false, clickParent: false };
    Object.assign(guide, { step: 28, isNewbie: false, ...flyers, middleEaxmStep: 99, libraryStep: 99 });
}
