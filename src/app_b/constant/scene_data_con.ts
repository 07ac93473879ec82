// Effects have the names of their files.

export const EFFECT_MODELNAME = {
    eff_money: 'eff_money',
    eff_leveup: 'eff_leveup',
    eff_shine: 'eff_shine',
    eff_dadouyanwu: 'eff_dadouyanwu',
    eff_tips01: 'eff_tips01',
    eff_money01: 'eff_money01',
    eff_begin02: 'eff_begin02',
    eff_tishi: 'eff_tishi',
    eff_building01: 'eff_building01',
    eff_dianji: 'eff_dianji',
    eff_tv01: 'eff_tv01',
    eff_book01: 'eff_book01',
    eff_book02: 'eff_book02',
    eff_blackbo01: 'eff_blackbo01',
    eff_food: 'eff_food',
    eff_computer01: 'eff_computer01',
    eff_shuijiao: 'eff_shuijiao',
    eff_biaoqing: 'eff_biaoqing',
    eff_cook: 'eff_cook',
    eff_jingxing: 'eff_jingxing',
    eff_songqian: 'eff_songqian',
    eff_bar01: 'eff_bar01',
    eff_sce01: 'eff_sce01',
    eff_dianji_kaixin: 'eff_dianji_kaixin',
    eff_dianji_fennu: 'eff_dianji_fennu',
    eff_dianji_jingkong: 'eff_dianji_jingkong',
    RED_BAG: 'mod_finditem01',
    LOLLIPOP: 'mod_finditem02',
    MAIN_FILE: 'mod_finditem03',
    PHONE: 'mod_finditem04',
    MAGIC_CUBE: 'mod_finditem05',
    GAME_HANDLE: 'mod_finditem06',
    eff_finditemshow: 'eff_finditemshow',
} as const;

/** Effects of the scene that celebrates rewards. */
export const EFFECT_SCENE_MODELTYPE = {
    GOLD_BLAST: 'eff_money04',
    GOLD_TRAILING: 'eff_money05',
    CARD_RED: 'eff_kapian_hong',
    CARD_ORANGE: 'eff_kapian_cheng',
    SHOW_CARD: 'eff_kapian_baiguang',
    CLOCK_BEAT: 'eff_tgywkt',
    FOUNTAIN: 'eff_chouka',
    TREASURE: 'eff_chouka_kaibao',
    FLOP: 'eff_chouka_fanpai_cheng',
    COLOUR_BAR: 'eff_caidai',
    CELEBRATE: 'eff_shifangjineng',
    COMPLETE: 'eff_wancheng',
} as const;

/** Effects that can be tapped. */
export const INTERACTIVE_MODELTYPE = { eff_tishi: 'eff_tishi', eff_dianji: 'eff_dianji' } as const;
