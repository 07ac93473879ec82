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
    /** The larger places that smaller rectangles have taken, when there was nothing else. */
    private readonly larger = new Map<Rect, Rect>();

    constructor(private readonly size: number) {}

    /** Nothing when there is no room left. */
    take(w: number, h: number): Rect | undefined {
        return this.takeFree((rect) => rect.w === w && rect.h === h) ?? this.takeNew(w, h) ?? this.takeInLarger(w, h);
    }

    private takeFree(suits: (rect: Rect) => boolean): Rect | undefined {
        const at = this.free.findIndex(suits);
        return at < 0 ? undefined : this.free.splice(at, 1)[0];
    }

    private takeInLarger(w: number, h: number): Rect | undefined {
        const place = this.takeFree((rect) => rect.w >= w && rect.h >= h);
        if (!place) return undefined;
        const rect = { ...place, w, h };
        this.larger.set(rect, place);
        return rect;
    }

    private takeNew(w: number, h: number): Rect | undefined {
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
        this.free.push(this.larger.get(rect) ?? rect);
        this.larger.delete(rect);
    }
}
