import type { library_booksCfg } from 'app_b/cfg/library_books/library.struct';

/** Returns the books that stand on shelves, sorted by shelf and then by price. */
export const onShelves = (rows: Iterable<library_booksCfg>): library_booksCfg[] =>
    [...rows]
        .filter(({ shelf_level }) => shelf_level > 0)
        .sort((a, b) => a.shelf_level - b.shelf_level || a.collect_price - b.collect_price);

export const isShelfBuilt = ({ shelf_level }: library_booksCfg, unlockList: readonly string[]) =>
    unlockList.includes(`school01$lib01$lib01_shujia0${shelf_level}`);

export const pictureOf = ({ icon }: library_booksCfg) => icon || 'book_201';
