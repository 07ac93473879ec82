import type { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { MeshPickEventName } from 'app_b/constant/school_con';
import { EnumInstanceID } from '../export_interface/instance_control';

type Vector = readonly [x: number, y: number, z: number];

/** What is special about an effect. Its file, folder and animation carry its name. */
export interface EffectForm {
    /** On and on; on and on, from the beginning for each owner; or once, and then it goes. Without it, it stands still. */
    play?: 'loop' | 'anew' | 'once';
    /** Animations that follow each other, the last one in a loop. */
    clips?: string[];
    speed?: number;
    scale?: number;
    at?: Vector;
    /** What a tap on it means. */
    pick?: string;
    /** The mesh that shows a picture of the atlas, and which one at first. */
    icon?: { mesh: string; state: string };
    /** A picture that never changes. */
    frame?: { mesh: string; state: string };
    /** There is only one: the next owner takes it over. */
    isSingle?: boolean;
    /** There should never be two at a time: a second one is reported. */
    isOnly?: boolean;
    /** Calls its owner at the end, who gives it back. */
    notifiesEnd?: boolean;
    /** Fills a ring while its second animation plays, at the speed that is asked for. */
    hasRing?: boolean;
}

const findItem: EffectForm = { scale: 2.2, pick: MeshPickEventName.findItem };
const answer: EffectForm = { play: 'once', isSingle: true };

/** All effects of the school. */
export const effectForms: Record<(typeof EFFECT_MODELNAME)[keyof typeof EFFECT_MODELNAME], EffectForm> = {
    eff_tips01: { play: 'loop', scale: 1.7, pick: MeshPickEventName.tips01 },
    eff_tishi: {
        play: 'loop',
        scale: 2,
        pick: MeshPickEventName.tishi,
        icon: { mesh: EnumInstanceID.eff_icon_fang, state: 'recruit' },
    },
    eff_biaoqing: { play: 'once', icon: { mesh: EnumInstanceID.eff_icon_yuan, state: 'happy' } },
    eff_dianji: {
        clips: ['eff_dianji01', 'eff_dianji02'],
        scale: 1.8,
        pick: MeshPickEventName.dianji,
        icon: { mesh: EnumInstanceID.eff_icon_fang, state: 'find_item1' },
        frame: { mesh: EnumInstanceID.eff_dianji_kuang, state: 'dianji_kuang' },
    },
    eff_sce01: { play: 'loop', clips: ['eff_sce'], scale: 1.3, at: [-5.6, 0, -5.7], isOnly: true },
    eff_tv01: { play: 'loop' },
    eff_computer01: { play: 'loop' },
    eff_blackbo01: { play: 'loop' },
    eff_book01: {},
    eff_book02: {},
    eff_food: {},
    eff_shine: { play: 'once', scale: 0.5, speed: 1.2 },
    eff_leveup: { play: 'once', notifiesEnd: true },
    eff_shuijiao: { play: 'loop' },
    eff_cook: { play: 'loop' },
    eff_dadouyanwu: { play: 'anew' },
    eff_money: { play: 'once' },
    eff_money01: { play: 'anew', scale: 1.3, at: [5.4, 2, -13.5], pick: MeshPickEventName.money01 },
    eff_begin02: { play: 'anew', scale: 1.5 },
    eff_jingxing: { play: 'once' },
    eff_building01: { play: 'anew', scale: 2 },
    eff_bar01: { play: 'once', clips: ['eff_bar01_01', 'eff_bar01_02', 'eff_bar01_03'], scale: 2, hasRing: true },
    eff_songqian: { play: 'loop' },
    eff_dianji_jingkong: answer,
    eff_dianji_fennu: answer,
    eff_dianji_kaixin: answer,
    mod_finditem01: findItem,
    mod_finditem02: findItem,
    mod_finditem03: findItem,
    mod_finditem04: findItem,
    mod_finditem05: findItem,
    mod_finditem06: findItem,
    eff_finditemshow: { play: 'loop', scale: 2 },
};
