import { AUTO } from './flex';
import type { GuiNode } from './node';
import { isKnown } from './relayout_boundary';
import type { Text } from './text';

const EXACTLY = 1;

export function measureText(text: Text, room: number, mode: number) {
    const lines = text.breakInto(mode === 0 || Number.isNaN(room) ? Number.POSITIVE_INFINITY : room);
    const width = lines.reduce((most, line) => Math.max(most, line.width), 0);
    return { width: mode === EXACTLY ? room : width, height: text.height };
}

/** Measures an image node: without a given size, it is as large as the shown part of its picture. */
export function measurePicture(node: GuiNode, room: number, mode: number) {
    const picture = node.source ? node.surface.pictures.get(node.source) : undefined;
    if (!picture) {
        node.waiting = node.source !== '';
        return { width: mode === EXACTLY ? room : 0, height: 0 };
    }
    const width = picture.width * (node.clip[2] - node.clip[0]);
    const height = picture.height * (node.clip[3] - node.clip[1]);
    return mode === EXACTLY ? { width: room, height: width ? (height * room) / width : 0 } : { width, height };
}

const isGiven = (node: GuiNode, name: string) => {
    const length = node.last.get(name) as readonly number[] | undefined;
    return length !== undefined && length[0] !== AUTO && !Number.isNaN(length[1]);
};

const limits = ['width', 'height', 'right', 'bottom', 'minWidth', 'minHeight', 'maxWidth', 'maxHeight'];

/**
 * Writes a new text and returns whether all other boxes can stay as they are, which saves a layout for clocks and
 * counters. Returns false if this isn't certain.
 */
export function keepsLayout(node: GuiNode, content: string): boolean {
    const text = node.text!;
    const [left, top, right, bottom] = node.insets;
    const before = [text.naturalWidth, text.height];
    text.content = content;
    text.reset();
    if (isKnown(node, 'width') && isKnown(node, 'height')) return true;
    node.flex.markDirty();
    const width = text.naturalWidth;
    const isFloating =
        node.absolute && isGiven(node, 'left') && isGiven(node, 'top') && !limits.some((name) => isGiven(node, name));
    if (isFloating && node.parent && node.x + left + width + right <= node.parent.width) {
        node.width = left + width + right;
        node.height = top + text.height + bottom;
        return true;
    }
    return width === before[0] && text.height === before[1] && width <= node.width - left - right;
}
