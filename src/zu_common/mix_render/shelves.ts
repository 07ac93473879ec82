export interface Rect {
    x: number;
    y: number;
    w: number;
    h: number;
}

interface Shelf {
    y: number;
    height: number;
    used: number;
}

/** Hands out rectangles of a square that don't overlap, side by side on shelves. */
export class Shelves {
    private readonly shelves: Shelf[] = [];
    private readonly free: Rect[] = [];

    constructor(private readonly size: number) {}

    /** Nothing when there is no room left. */
    take(w: number, h: number): Rect | undefined {
        const left = this.free.findIndex((rect) => rect.w === w && rect.h === h);
        if (left >= 0) return this.free.splice(left, 1)[0];
        const shelf =
            this.shelves.find(({ height, used }) => height === h && used + w <= this.size) ?? this.addShelf(h);
        if (!shelf || shelf.used + w > this.size) return undefined;
        const rect = { x: shelf.used, y: shelf.y, w, h };
        shelf.used += w;
        return rect;
    }

    private addShelf(height: number): Shelf | undefined {
        const last = this.shelves.at(-1);
        const y = last ? last.y + last.height : 0;
        if (y + height > this.size) return undefined;
        const shelf = { y, height, used: 0 };
        this.shelves.push(shelf);
        return shelf;
    }

    giveBack(rect: Rect): void {
        this.free.push(rect);
    }
}
