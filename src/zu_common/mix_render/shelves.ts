export interface Rect {
    x: number;
    y: number;
    w: number;
    h: number;
}

/** A strip across the square. Its rectangles stand in it from left to right. */
interface Shelf {
    y: number;
    height: number;
    rects: Rect[];
}

/** Hands out rectangles of a square that don't overlap, side by side on shelves. */
export class Shelves {
    private shelves: Shelf[];

    constructor(private readonly size: number) {
        this.shelves = [{ y: 0, height: size, rects: [] }];
    }

    /** Nothing when there is no room left. */
    take(w: number, h: number): Rect | undefined {
        const roomy = this.shelves.filter((shelf) => shelf.height >= h && this.gapIn(shelf, w) !== undefined);
        const shelf =
            roomy.find(({ height, rects }) => height === h && rects.length > 0) ??
            this.putUp(
                roomy.find(({ rects }) => !rects.length),
                h,
            ) ??
            roomy[0];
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

    /** Where on the shelf so much is free. */
    private gapIn({ rects }: Shelf, w: number): number | undefined {
        let x = 0;
        for (const rect of rects) {
            if (rect.x - x >= w) return x;
            x = rect.x + rect.w;
        }
        return this.size - x >= w ? x : undefined;
    }

    /** Cuts a shelf from an empty one. */
    private putUp(empty: Shelf | undefined, height: number): Shelf | undefined {
        if (!empty || empty.height === height) return empty;
        const shelf = { y: empty.y, height, rects: [] };
        this.shelves.splice(this.shelves.indexOf(empty), 0, shelf);
        empty.y += height;
        empty.height -= height;
        return shelf;
    }

    /** Empty shelves that touch are one: what comes next may need another height. */
    private joinEmpty(): void {
        this.shelves = this.shelves.reduce<Shelf[]>((joined, shelf) => {
            const last = joined.at(-1);
            if (last && !last.rects.length && !shelf.rects.length) last.height += shelf.height;
            else joined.push(shelf);
            return joined;
        }, []);
    }
}
