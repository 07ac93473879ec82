import { RepeatCache } from 'engine/path/repeat_cache';
import type { Position } from 'zu_common/hexmapruntime/hexcell';
import type { HexGrid } from 'zu_common/hexmapruntime/hexgrid';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { MoveC, Path, PositionC } from 'zu_common/scene/component/common';
import {
    GridC,
    ListenGrid,
    LocIndexC,
    NodeLib,
    PreferbEntytyIndex,
    PreferbRule,
    SceneNodeTree,
} from 'zu_common/scene/component/scene_c';
import { MoveCmdC, PreferbEntytyDestroyCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import type { FrameTime } from 'zu_common/scene/single/global';
import type { MoveSys } from 'zu_common/scene/system/move_sys';
import { buildPrefabs, createPreferb } from 'zu_common/scene/util/prefab';
import {
    Entity,
    listenModify,
    type ModifyEvent,
    type Multi,
    read,
    type Single,
    type World,
    write,
} from 'zu_utils/util/ecs';

/**
 * The `Single` "ext" of a world, in which the game defines paths and speeds. Results can be cached until the ground
 * changes, so they must not depend on anything else.
 */
export interface Ext {
    /** Positions from the start to the goal; fewer than two if there is no path. */
    getPath(start: number, goal: number, gridName: string, grid: HexGrid, max: number): readonly Position[];
    /** Duration of one step, in simulated milliseconds. */
    getMoveTime(to: Position, from: Position): number;
}

const MAX_STEPS = 512;
const scratch = [0, 0, 0];

/**
 * Handles the scene's commands: creates and removes instances, and sends entities to places. Notifies the entities that
 * listen to a place when an entity enters or leaves it.
 */
export class SceneSys {
    declare private world: World;
    /** Legs by start and goal. Entities share them, since most take the same paths every day. */
    private readonly legs = new RepeatCache<{ ground: object; legs: Path[] }>(8192);

    setup(world: World) {
        this.world = world;
        const movement = world.fetchSys('MoveSys') as MoveSys | null;
        if (!movement) return;
        const grids = world.fetchData(Entity, GridC);
        const locs = world.fetchData(Entity, LocIndexC);
        const positions = world.fetchData(Entity, PositionC);
        const listen = world.single(ListenGrid);
        movement.nextObservedFrame = (id, move, frame, eachLeg) => {
            const grid = grids.get(id)?.grid;
            const loc = locs.get(id);
            const position = positions.get(id);
            const observedFrame = !eachLeg && grid && loc && position ? findObservedLeg(move, frame, grid, listen) : 0;
            if (!observedFrame || !grid || !loc || !position) return findNextTerrain(move, frame, grid, loc?.stored);
            if (terrainAt(grid, move, frame.curTime) !== loc.stored) return frame.count + 1;
            loc.passing = { position, grid };
            if (move.walk) move.walk.place = loc;
            return observedFrame;
        };
        listen.beforeFirstListener = () => {
            for (const walk of movement.dirty.values()) walk.wakeUp();
        };
    }

    @listenModify(NodeLib)
    @write(NodeLib)
    nodeLibInit({ field }: ModifyEvent, _world: World, [{ data: lib }]: [Single<NodeLib>]) {
        if (field === 'arr') buildPrefabs(lib);
    }

    @listenModify([Entity, PositionC])
    @read([Entity, PositionC], [Entity, GridC], ListenGrid)
    @write([Entity, LocIndexC])
    pos(
        { id }: ModifyEvent,
        [positions, grids, { data: listen }]: [Multi<PositionC>, Multi<GridC>, Single<ListenGrid>],
        [locs]: [Multi<LocIndexC>],
    ) {
        const loc = locs.get(id);
        const grid = loc && grids.get(id)?.grid;
        const position = positions.get(id)?.value;
        if (!grid || !position) return;
        const oldId = loc.stored;
        loc.passing = undefined;
        const newId = grid.rayCasterTerrainIDWithWorldPos(position[0], position[1], position[2]);
        if (newId === oldId) return;
        if (grid.getCellByTerrainID(newId)) loc.value = newId;
        listen.notify(id, oldId, newId);
    }

    @listenModify(SpriteCmd)
    @read(SpriteCmd, NodeLib, PreferbRule)
    @write(SceneNodeTree)
    spriteListen(
        _event: ModifyEvent,
        [sprite, lib, rule]: [Single<SpriteCmd>, Single<NodeLib>, Single<PreferbRule>],
        [{ data: tree }]: [Single<SceneNodeTree>],
    ) {
        if (!sprite.data.value) return;
        const { pid, uname, loc } = sprite.data.value;
        const cut = uname.lastIndexOf('$');
        const parent = cut > 0 ? tree.getPreferObjByName(uname.slice(0, cut)) : undefined;
        const name = cut > 0 ? uname.slice(cut + 1) : uname;
        const transform =
            loc?.length === 3 ? { pos: loc[0], rot: loc[1], scl: loc[2] } : parent?.node?.getSubNodeByNodeName(name);
        createPreferb(pid, lib.data, tree, parent, name, rule.data, transform);
    }

    @listenModify([Entity, MoveCmdC])
    @read([Entity, LocIndexC], [Entity, MoveCmdC], [Entity, GridC])
    @write([Entity, MoveC])
    moveCmd(
        { id }: ModifyEvent,
        [locs, commands, grids]: [Multi<LocIndexC>, Multi<MoveCmdC>, Multi<GridC>],
        [moves]: [Multi<MoveC>],
    ) {
        const loc = locs.get(id);
        const move = moves.get(id);
        const goal = commands.get(id)?.targetLoc;
        const gridName = grids.get(id)?.value || HexUtil.DEFAULT_GRID_NAME;
        const grid = HexUtil.getMGrid(gridName);
        if (!loc || !move || !grid || goal === undefined) return;
        // The path begins where the current legs end.
        const leg = move.value ?? (move.isMoving ? move.cur : undefined);
        const start = leg ? grid.rayCasterTerrainIDWithWorldPos(leg.end[0], leg.end[1], leg.end[2]) : loc.value;
        const legs = this.findLegs(start, goal, gridName, grid);
        if (legs.length > 0) move.append(legs);
    }

    private findLegs(start: number, goal: number, gridName: string, grid: HexGrid): Path[] {
        const { ground } = grid;
        const key = start * grid.terrainMap.length + goal;
        const known = this.legs.get(key);
        if (known?.ground === ground) return known.legs;
        const { data: ext } = this.world.fetchByKey('ext') as unknown as Single<Ext>;
        const path = ext.getPath(start, goal, gridName, grid, MAX_STEPS);
        const legs: Path[] = [];
        for (let i = 1; i < path.length; i++) {
            const to = path[i];
            legs.push(new Path(to[1] === 0 ? to : [to[0], 0, to[2]], ext.getMoveTime(to, path[i - 1])));
        }
        this.legs.offer(key, { ground, legs });
        return legs;
    }

    @listenModify(PreferbEntytyDestroyCmdC)
    @read(PreferbEntytyDestroyCmdC)
    @write(SceneNodeTree)
    destroyPre(
        _event: ModifyEvent,
        [{ data: command }]: [Single<PreferbEntytyDestroyCmdC>],
        [{ data: tree }]: [Single<SceneNodeTree>],
    ) {
        const instance = tree.getPreferObjByName(command.uname ?? '');
        if (instance) tree.destroy(instance);
    }

    @listenModify(SceneNodeTree)
    @read(SceneNodeTree)
    @write(PreferbEntytyIndex)
    destroyPreEntity(
        { field }: ModifyEvent,
        [{ data: tree }]: [Single<SceneNodeTree>],
        [{ data: index }]: [Single<PreferbEntytyIndex>],
    ) {
        const uname = tree.currentDelPerferb?.uname;
        if (field !== 'currentDelPerferb' || uname === undefined) return;
        const entity = index.getEntryByUname(uname);
        if (entity === undefined) return;
        index.destroy(entity);
        this.world.destroyEntity(Entity, entity);
    }
}

/**
 * Returns the frame in which an entity reaches the first leg that can't be skipped, or the end of its path. Returns 0
 * if the current leg can't be skipped.
 */
function findObservedLeg(move: MoveC, { frameInterval }: FrameTime, grid: HexGrid, listen: ListenGrid): number {
    const { startPos, cur, legs } = move;
    if (!grid.isPlace(startPos) || !hasNoListeners(startPos, startPos, grid, listen)) return 0;
    if (!isUnobserved(startPos, cur, grid, listen)) return 0;
    let start = move.startTime;
    let last = cur;
    for (let i = 0; i < legs.length && isUnobserved(last.end, legs[i], grid, listen); i++) {
        start += last.duration;
        last = legs[i];
    }
    return firstFrameAfter(start, last.duration, frameInterval);
}

/**
 * Whether a leg can be skipped: a single step at constant speed that passes and reaches only places without listeners.
 * Doesn't check the start of the leg.
 */
function isUnobserved(from: readonly number[], { end: to, isEven }: Path, grid: HexGrid, listen: ListenGrid): boolean {
    if (!isEven || !grid.isStep(from, to) || !hasNoListeners(to, to, grid, listen)) return false;
    const isStraight = from[0] === to[0] || from[2] === to[2];
    return isStraight || (hasNoListeners(from, to, grid, listen) && hasNoListeners(to, from, grid, listen));
}

/** Whether there is a place without listeners at the x of one position and the z of another. */
function hasNoListeners(x: readonly number[], z: readonly number[], grid: HexGrid, listen: ListenGrid): boolean {
    const id = grid.rayCasterTerrainIDWithWorldPos(x[0], 0, z[2]);
    return !listen.hasListeners(id) && grid.getCellByTerrainID(id) !== undefined;
}

function firstFrameAfter(start: number, duration: number, frameInterval: number): number {
    const frame = Math.ceil((start + duration) / frameInterval);
    return (frame - 1) * frameInterval - start >= duration ? frame - 1 : frame;
}

/**
 * Returns the next frame in which an entity has another terrain id or has finished its leg. On a leg with constant
 * speed, the entity never returns to an id that it has left, so a binary search finds the frame. On other legs, no
 * frame is skipped.
 */
function findNextTerrain(
    move: MoveC,
    frame: FrameTime,
    grid: HexGrid | undefined,
    terrain: number | undefined,
): number {
    const { count, frameInterval } = frame;
    const { duration, isEven } = move.cur;
    if (!isEven) return count + 1;
    let end = firstFrameAfter(move.startTime, duration, frameInterval);
    if (!grid || terrain === undefined) return end;
    if (terrainAt(grid, move, count * frameInterval) !== terrain) return count + 1;
    let same = count;
    while (end - same > 1) {
        const middle = Math.floor((same + end) / 2);
        if (terrainAt(grid, move, middle * frameInterval) === terrain) same = middle;
        else end = middle;
    }
    return end;
}

function terrainAt(grid: HexGrid, { cur, startPos, startTime }: MoveC, time: number): number {
    cur.getPos(startPos, time - startTime, scratch);
    return grid.rayCasterTerrainIDWithWorldPos(scratch[0], scratch[1], scratch[2]);
}
