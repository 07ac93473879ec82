import { save_con } from 'app_a/cmd/data_con';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';

// What screens ask of the guides that lead a new player.

const isUnderWay = (step: number) => step >= 1 && step <= 98;

export const guide = () => save_con.world.fetchData(NewBieStepStorC).data;
export const isLedToExam = () => isUnderWay(guide().middleEaxmStep);
export const isLedToLibrary = () => isUnderWay(guide().libraryStep);
/** The player may only do what the guide says. */
export const isGuided = () => guide().isNewbie || isLedToExam();
