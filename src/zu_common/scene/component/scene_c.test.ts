/*
 * Checks the reference count packed into a terrain byte, and the lookup of an entity's grid by
 * name. Both tests empty the shared `HexMap.GridMap` and add their grids before use, since
 * `MoveGrid` throws if its grid doesn't exist.
 */
import { expect, test } from 'vitest';
import { HexMap } from 'zu_common/hexmapruntime/hexmap';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { drawGrid } from 'zu_common/scene/util/scene.fixture';
import { GridC, MoveGrid } from './scene_c';

const addGrid = (name: string) => HexUtil.createGridFormatByJson({ ...drawGrid(['....', '....']), name });

test('a place counts up to seven entities and keeps the other bits of its byte', () => {
    HexMap.GridMap.clear();
    addGrid('moveGrid');
    const grid = new MoveGrid();
    const after = (byte: number, act: () => void) => {
        grid.cells[1] = byte;
        act();
        return grid.getCellData(1);
    };
    const [come, go] = [() => grid.plusCellRef(1), () => grid.deduceCellRef(1)];
    // One more at 0x17 would give 0x18, beyond the limit of 7; one less at 0x10 would borrow from
    // the high bits and give 0x0f.
    expect([after(0x10, come), after(0x17, come), after(0x12, go), after(0x10, go)]).toEqual([0x11, 0x17, 0x11, 0x10]);
    expect([grid.getCellInfo(1), grid.getCellRefCount(1), grid.getCellById(99)]).toEqual([1, 0, undefined]);
});

// `GridC` caches the grid it found, so the second lookup only succeeds because setting `value`
// drops that cache.
test('an entity can change to another grid', () => {
    HexMap.GridMap.clear();
    for (const name of ['moveGrid', 'roof']) addGrid(name);
    const place = new GridC();
    expect(place.grid?.id).toBe('moveGrid');
    place.value = 'roof';
    expect(place.grid?.id).toBe('roof');
});
