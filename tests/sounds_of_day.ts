import { DINNER, FIRSTCLASS, LEAVESCHOOL, MORNING } from 'app_b/constant/school_con';

/** Seconds of the school day with the sounds that start in them. */
export const soundsOfDay = [
    [FIRSTCLASS, 'goclass'],
    [240, 'incometips'],
    [DINNER, 'goclass'],
    [LEAVESCHOOL, 'leaveschool'],
    [MORNING, 'goschoolaudio'],
] as const;

/** Preloads all sounds: the game skips a sound that takes longer than a second to load, as on a busy machine. */
export const loadSounds = async () => {
    const { MUSICPATH, MusicManage } = _$zu.require('app_b/scene/manage/music_manage');
    const { RES_AUDIO } = _$zu.require('zu_utils/res/kinds');
    for (const path of Object.values(MUSICPATH)) await MusicManage.resTab.load(RES_AUDIO, path);
};

/** Plays the effect and the sound of emptying the till. */
export const emptyTill = () =>
    _$zu.require('app_b/scene/manage/particle_model_manage').ParticleModelManage.goldCollect();
