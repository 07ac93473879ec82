/** Colours of the game's GUI. Style sheets refer to them as `$name`. */
export const palette = {
    rim: '#FFFDF6',
    shade: '#5C3A2161',
    paper: '#FFFAF0',
    'paper-end': '#FDF0D6',
    hollow: '#F6E6C8',
    groove: '#ECD9B4',
    /** `ink` is for the main texts, `text` for secondary ones. */
    ink: '#5C3A21',
    text: '#7B5A3D',
    amount: '#B35412',
    gain: '#257A2C',
    alert: '#D9431F',
    plate: '#2C5C54',
    'plate-end': '#1A403B',
    'plate-groove': '#0F2E2A',
    lesson: '#FFE38A',
    income: '#6AC950',
    loss: '#FF3030',
    money: '#FFE06A',
    'money-edge': '#8A4A10',
    backdrop: '#3E2618A8',
    'mood-high': '#50B842',
    'mood-middle': '#F4BC4A',
    'mood-low': '#FF2D1C',
    'green-edge': '#25742B',
    'yellow-text': '#6E210C',
    'yellow-edge': '#A85C06',
    'red-edge': '#A13420',
    'blue-edge': '#1D5E9B',
    'grey-edge': '#6D645A',
    'purple-edge': '#5A3D99',
    'teal-edge': '#14695F',
};

/** Colours of the block-shaped buttons: top and bottom of the face, and the lip below it. */
export const blocks = {
    green: ['#9BE066', '#4FBB45', '#2F9136'],
    yellow: ['#FFE06A', '#FFBD2B', '#D98410'],
    red: ['#FF9D84', '#F26649', '#BD3D29'],
    blue: ['#7FD0FB', '#3E9FE9', '#2473B8'],
    purple: ['#C3A8F7', '#9474DC', '#6D4FB0'],
    teal: ['#7FE0CD', '#35B3A2', '#1D8579'],
    grey: ['#D3CBBF', '#B3A99B', '#8D8377'],
} as const;

export type BlockColor = keyof typeof blocks;
