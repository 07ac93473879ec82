/**
 * Colours of the school in full sun. Floors are pale, furniture is stronger, people have the darkest and fullest
 * colours.
 */
export const P = {
    coral: '#FF6B57',
    coralDark: '#E2503F',
    sun: '#FFC640',
    sunDark: '#F2A52B',
    mint: '#5CCFB0',
    mintDark: '#38AE93',
    cobalt: '#3E7BE6',
    cobaltDark: '#2F5FC4',
    sky: '#6FA8F5',
    violet: '#9A7BE8',
    pink: '#FF9FB5',

    white: '#FFFDF6',
    cream: '#FFF0DA',
    ink: '#3A2B3F',

    deskTop: '#FFBE63',
    woodLight: '#F4BE79',
    wood: '#D98B45',
    woodDark: '#B9713D',

    steel: '#D7DEEA',
    steelDark: '#A6B2CB',
    iron: '#4A5688',

    board: '#2F8068',
    boardLight: '#3A9679',
    glass: '#9FDDF8',
    glassLight: '#E4F8FF',

    lawn: '#A6DA68',
    lawnDark: '#8FCC5A',
    lawnLight: '#BDE67E',
    leaf: '#6CC64B',
    leafDark: '#3E9A52',
    leafLight: '#B9E85F',
    trunk: '#9C6242',
    soil: '#A9704A',
    soilLight: '#C98F5E',
    paving: '#FAE7C8',
    pavingDark: '#F3DAB4',
    pavingLight: '#FFF3DF',
    pavingGroove: '#E0C294',
    threshold: '#FFD9A0',
    sand: '#EBCB9C',
    sandDark: '#DDB27C',
};
