export interface Rect {
    x: number;
    y: number;
    w: number;
    h: number;
}

/** A horizontal strip of the square that `Shelves` divides. Its rectangles are sorted from left to right. */
interface Shelf {
    y: number;
    height: number;
    rects: Rect[];
}

/** Shelf packing: hands out rectangles of a square that don't overlap, side by side in horizontal strips. */
export class Shelves {
    private shelves: Shelf[];

    constructor(private readonly size: number) {
        this.shelves = [{ y: 0, height: size, rects: [] }];
    }

    /** Reserves a rectangle. Returns undefined if there is no room. */
    take(w: number, h: number): Rect | undefined {
        const candidates = this.shelves.filter((shelf) => shelf.height >= h && this.gapIn(shelf, w) !== undefined);
        const shelf =
            candidates.find(({ height, rects }) => height === h && rects.length > 0) ??
            this.cutShelf(
                candidates.find(({ rects }) => !rects.length),
                h,
            ) ??
            candidates[0];
        if (!shelf) return undefined;
        const rect = { x: this.gapIn(shelf, w)!, y: shelf.y, w, h };
        shelf.rects.push(rect);
        shelf.rects.sort((a, b) => a.x - b.x);
        return rect;
    }

    giveBack(rect: Rect): void {
        for (const shelf of this.shelves) shelf.rects = shelf.rects.filter((other) => other !== rect);
        this.joinEmpty();
    }

    /** Returns the x position of the first gap that is wide enough. */
    private gapIn({ rects }: Shelf, w: number): number | undefined {
        let x = 0;
        for (const rect of rects) {
            if (rect.x - x >= w) return x;
            x = rect.x + rect.w;
        }
        return this.size - x >= w ? x : undefined;
    }

    /** Cuts a shelf of the given height from an empty one. */
    private cutShelf(empty: Shelf | undefined, height: number): Shelf | undefined {
        if (!empty || empty.height === height) return empty;
        const shelf = { y: empty.y, height, rects: [] };
        this.shelves.splice(this.shelves.indexOf(empty), 0, shelf);
        empty.y += height;
        empty.height -= height;
        return shelf;
    }

    /** Joins adjacent empty shelves, since the next rectangles may be higher. */
    private joinEmpty(): void {
        this.shelves = this.shelves.reduce<Shelf[]>((joined, shelf) => {
            const last = joined.at(-1);
            if (last && !last.rects.length && !shelf.rects.length) last.height += shelf.height;
            else joined.push(shelf);
            return joined;
        }, []);
    }
}
