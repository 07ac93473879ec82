import type { CellRow, Position } from 'zu_common/hexmapruntime/hexcell';
import type { GridDescription } from 'zu_common/hexmapruntime/hexgrid';
import { HexMap } from 'zu_common/hexmapruntime/hexmap';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { DirectionC, MoveC, PositionC, SpeedC } from 'zu_common/scene/component/common';
import { GridC, LocIndexC } from 'zu_common/scene/component/scene_c';
import { MoveCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { FrameTime } from 'zu_common/scene/single/global';
import type { Ext } from 'zu_common/scene/system/scene_sys';
import { Entity } from 'zu_utils/util/ecs';
import { initPosition } from './common_util';
import { init } from './init_util';

/** Finds the shortest paths. Moving takes 125 simulated milliseconds for each half unit of Manhattan distance. */
export class TestExt implements Ext {
    getPath: Ext['getPath'] = (start, goal, _name, grid, max) => grid.astarPositions(start, goal, max);
    getMoveTime = (to: Position, from: Position) =>
        125 * Math.ceil((Math.abs(to[0] - from[0]) + Math.abs(to[2] - from[2])) / 0.5);
}

/** Converts a grid drawn as text: one character for each place, two places per unit, "#" for no place. */
export function drawGrid(lines: string[]): GridDescription {
    const width = lines[0].length / 2;
    const cells: CellRow[] = [];
    lines.forEach((line, row) => {
        [...line].forEach((char, column) => {
            if (char === '#') return;
            const [x, z] = [column >> 1, row >> 1];
            const id = 4 * (z * width + x) + 2 * (row & 1) + (column & 1);
            cells.push([id, column / 2, row / 2, [[], []], x, z, 1]);
        });
    });
    return {
        name: 'moveGrid',
        isHex: false,
        isRotate: true,
        cellSize: 1,
        enableEdge: true,
        cellEdge: 0.2,
        minX: 0,
        maxX: width - 1,
        minZ: 0,
        maxZ: lines.length / 2 - 1,
        terrainData: new Uint8Array(lines.length * lines[0].length),
        position: [0, 0, 0],
        cells,
    };
}

/** Returns a world with a scene on the grid, and functions to add people and to send them to a place. */
export function makeScene(grid: GridDescription) {
    HexMap.GridMap.clear();
    HexUtil.createGridFormatByJson(grid);
    const world = init();
    initPosition(world, false, true);
    SceneUtil.init(world);
    world.registerSingle(new TestExt(), 'ext');
    const hexGrid = HexMap.GridMap.get(grid.name)!;
    return {
        world,
        grid: hexGrid,
        frame: world.single(FrameTime),
        idAt: (x: number, z: number) => hexGrid.rayCasterTerrainIDWithWorldPos(x, 0, z),
        addPerson(terrainId: number) {
            const id = world.createEntity(Entity);
            const [x, , z] = hexGrid.getPositionByTerrainID(terrainId)!;
            world.fetchData(Entity, PositionC).insert(id, PositionC.create([x, 0, z]));
            world.fetchData(Entity, DirectionC).insert(id, DirectionC.create());
            world.fetchData(Entity, SpeedC).insert(id, SpeedC.create(1));
            world.fetchData(Entity, MoveC).insert(id, MoveC.create());
            world.fetchData(Entity, GridC).insert(id, new GridC());
            world.fetchData(Entity, LocIndexC).insert(id, new LocIndexC(terrainId));
            world.fetchData(Entity, MoveCmdC).insert(id, new MoveCmdC());
            return id;
        },
        send(id: number, terrainId: number) {
            world.fetchData(Entity, MoveCmdC).get(id)!.targetLoc = terrainId;
        },
    };
}
