import { now } from 'zu_utils/lang/time';
import type { Document } from './document';

/** Blocks all input for a while, and then input outside a rectangle, if there is one. */
export class EventLimiter {
    forbidEventTime = 0;
    allowEventRect = [0, 0, 0, 0];

    constructor(public document: Document) {}

    setForbid(time?: number, rectangle?: readonly number[]) {
        this.forbidEventTime = time ? now() + time : 0;
        const { offsetX, offsetY } = this.document;
        const [left, top, width, height] = rectangle ?? [];
        this.allowEventRect = rectangle ? [offsetX + left, offsetY + top, width, height] : [0, 0, 0, 0];
    }

    /** Whether the point is inside the allowed rectangle. Without a rectangle, all points are allowed. */
    checkLimit(x: number, y: number): boolean {
        const [left, top, width, height] = this.allowEventRect;
        if (!width || !height) return true;
        return x > left && x < left + width && y > top && y < top + height;
    }

    checkForbid(x: number, y: number): boolean {
        if (now() < this.forbidEventTime) return true;
        this.forbidEventTime = 0;
        return !this.checkLimit(x, y);
    }
}
