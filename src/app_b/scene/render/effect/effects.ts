import type { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { MeshPickEventName } from 'app_b/constant/school_con';
import { EnumInstanceID } from '../export_interface/instance_control';

type Vector = readonly [x: number, y: number, z: number];

/** Settings of an effect. Its file and folder have its name, and so does its animation if `clips` is missing. */
export interface EffectForm {
    /**
     * `loop` repeats, and continues for the next owner. `anew` repeats, and restarts for each owner. `once` plays once
     * and returns to the pool, unless `notifiesEnd` is set. Without `play`, only effects with `clips` are animated,
     * like `anew`.
     */
    play?: 'loop' | 'anew' | 'once';
    /** Animations that follow each other. The last one loops, unless the effect plays `once`. */
    clips?: string[];
    speed?: number;
    scale?: number;
    at?: Vector;
    /** Event that a tap on the effect triggers. */
    pick?: string;
    /** Mesh that shows an icon of the atlas, and the name of its first icon. */
    icon?: { mesh: string; state: string };
    /** Mesh that shows a fixed icon of the atlas. */
    frame?: { mesh: string; state: string };
    /** Whether a new owner takes the effect away from the previous one. */
    isSingle?: boolean;
    /** Whether each request after the first one logs a warning. */
    isOnly?: boolean;
    /** Whether the owner's callback runs at the end. The owner must then return the effect to the pool. */
    notifiesEnd?: boolean;
    /** Whether a ring fills during the second animation, at the requested speed. */
    hasRing?: boolean;
}

const findItem: EffectForm = { scale: 2.2, pick: MeshPickEventName.findItem };
const reaction: EffectForm = { play: 'once', isSingle: true };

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
    eff_dianji_jingkong: reaction,
    eff_dianji_fennu: reaction,
    eff_dianji_kaixin: reaction,
    mod_finditem01: findItem,
    mod_finditem02: findItem,
    mod_finditem03: findItem,
    mod_finditem04: findItem,
    mod_finditem05: findItem,
    mod_finditem06: findItem,
    eff_finditemshow: { play: 'loop', scale: 2 },
};
