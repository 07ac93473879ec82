/** Colours for people, in addition to the school's palette. */
export const C = {
    skin: '#FFD8B5',
    tan: '#F6C39A',
    brown: '#E3A57A',
    blush: '#FF9488',
    mouth: '#C4524F',
    navy: '#43509A',

    black: '#42303F',
    darkBrown: '#6B412F',
    chestnut: '#9A5A33',
    ginger: '#D9813C',
    blue: '#2F3C5E',
    blond: '#F0BE62',
    red: '#8A3F45',
    grey: '#B9B3BE',
};
