/**
 * Lists the element tags, derives the tag type from LIST and gives two element states their
 * numbers.
 */
export const ElementTypeList = {
    DIV: 'div',
    IMAGE: 'img',
    SPAN: 'span',
    input: 'input',
    textarea: 'textarea',
    canvas: 'canvas',
    LIST: ['div', 'img', 'span', 'input', 'textarea', 'canvas'],
} as const;

export type ElementTag = (typeof ElementTypeList.LIST)[number];

export enum ElementState {
    Enter = 1,
    Over = 2,
}
