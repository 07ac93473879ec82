import type { HexCell, Position } from 'zu_common/hexmapruntime/hexcell';
import type { HexGrid } from 'zu_common/hexmapruntime/hexgrid';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import type { PositionC } from './common';

type Vector = [number, number, number];

/**
 * One row of a prefab: [1 for the root, index in the prefab, pid, node name, mesh name, position, rotation in radians,
 * scaling, indices of the children, attribute keys, attribute values].
 */
export type PrefabRow = [number, number, string, string, string, Vector, Vector, Vector, number[], string[], string[]];
/** Prefabs in groups. Each prefab is a list of rows. */
export type PrefabTable = PrefabRow[][][];

/** Transform relative to the parent. */
export interface LocalTransform {
    pos: ArrayLike<number>;
    rot: ArrayLike<number>;
    scl: ArrayLike<number>;
}

/** A node of a prefab. */
export class PNode implements LocalTransform {
    isPrefabRoot: boolean;
    indexOfTree: number;
    /** Root: the name of the prefab. Other nodes: the prefab or model to place here, empty for a group. */
    pid: string;
    nodeName: string;
    meshName: string;
    pos: Vector;
    rot: Vector;
    scl: Vector;
    children: number[];
    attrs: Map<string, string>;
    childrenNode: PNode[] = [];

    constructor([root, index, pid, nodeName, meshName, pos, rot, scl, children, keys, values]: PrefabRow) {
        this.isPrefabRoot = root === 1;
        this.indexOfTree = index;
        this.pid = pid;
        this.nodeName = nodeName;
        this.meshName = meshName;
        this.pos = [...pos];
        this.rot = [...rot];
        this.scl = [...scl];
        this.children = children;
        this.attrs = new Map(keys.map((key, i) => [key, values[i]]));
    }

    getSubNodeByNodeName(name: string): PNode | undefined {
        return this.childrenNode.find(({ nodeName }) => nodeName === name);
    }

    /** Returns the children whose attribute has this value, or any non-empty value if none is given. */
    getSubNodesByAttr(key: string, value?: string | null): PNode[] {
        return this.childrenNode.filter(({ attrs }) => (value ? attrs.get(key) === value : attrs.get(key)));
    }
}

/** All prefabs by name. */
export class NodeLib {
    @writeNotify arr: PrefabTable = [];
    private readonly prefabs = new Map<string, PNode>();

    get nodeMap() {
        return this.arr;
    }

    /** Adds the prefabs of a table. */
    set nodeMap(table: PrefabTable) {
        this.arr = table;
    }

    getPreferbPnodeCfgByPid(pid: string) {
        return this.prefabs.get(pid);
    }

    setPreferbPnodeCfgByPid(pid: string, root: PNode) {
        this.prefabs.set(pid, root);
    }

    /** Links a node and all nodes below it to their children. */
    initPreTree(node: PNode, nodes: PNode[]) {
        node.childrenNode = node.children.map((index) => nodes[index]);
        for (const child of node.childrenNode) this.initPreTree(child, nodes);
    }
}

export class TransformInfo {
    position: Vector | undefined;
    rotation: Vector | undefined;
    scaling: Vector | undefined;
    parent: TransformInfo | undefined;

    constructor(
        public name: string,
        transform?: LocalTransform,
    ) {
        if (!transform) return;
        this.position = Array.from(transform.pos) as Vector;
        this.rotation = Array.from(transform.rot) as Vector;
        this.scaling = Array.from(transform.scl) as Vector;
    }
}

/** Instance of a prefab or a model in the scene, or a group of instances. */
export class PnodeInstance {
    /** Unique name: the path from the root, such as "school01$cla01". Undefined for a group. */
    uname: string | undefined;
    /** Root node of the prefab, or the node of a group. Undefined for a model. */
    node: PNode | undefined;
    /** Name of the model. Undefined for a prefab or a group. */
    pid: string | undefined;
    parent: PnodeInstance | undefined;
    children: PnodeInstance[] = [];

    constructor(public transformInfo: TransformInfo) {}

    setAllParent(parent: PnodeInstance | undefined) {
        if (!parent) return;
        this.transformInfo.parent = parent.transformInfo;
        this.parent = parent;
        parent.children.push(this);
    }

    destroy() {
        const at = this.parent?.children.indexOf(this) ?? -1;
        if (at >= 0) this.parent?.children.splice(at, 1);
        this.parent = undefined;
        this.children = [];
        this.transformInfo.parent = undefined;
    }
}

/** The instances in the scene, by `uname`. */
export class SceneNodeTree {
    /** The last instance that was created without a parent. */
    root: PnodeInstance | undefined;
    @writeNotify currentAddPerferb: PnodeInstance | undefined = undefined;
    @writeNotify currentDelPerferb: PnodeInstance | undefined = undefined;
    private readonly unameMap = new Map<string, PnodeInstance>();

    constructor(readonly created = new PreferbEntytyCreateCmd()) {}

    size() {
        return this.unameMap.size;
    }

    get() {
        return this.unameMap;
    }

    getPreferObjByName(uname: string) {
        return this.unameMap.get(uname);
    }

    /** Adds an instance. Destroys an existing one with the same name first, with everything below it. */
    addPreferobj(instance: PnodeInstance) {
        const uname = instance.uname as string;
        const old = this.unameMap.get(uname);
        if (old) this.destroy(old);
        this.unameMap.set(uname, instance);
        this.currentAddPerferb = instance;
    }

    destroy(instance: PnodeInstance) {
        for (let i = instance.children.length - 1; i >= 0; i--) this.destroy(instance.children[i]);
        if (instance.uname !== undefined) this.unameMap.delete(instance.uname);
        this.currentDelPerferb = instance;
        instance.destroy();
    }
}

export class PreferbRule {
    /** Whether a node is created together with its parent. */
    canCreatePreferb(attrs: Map<string, string>) {
        return !attrs.has('close');
    }
}

/** Notifies of a new instance when everything below it has been created. */
export class PreferbEntytyCreateCmd {
    /** Written for each new instance except characters and their parts, whose `uname` contains "_mod_". */
    @writeNotify use: PnodeInstance | undefined = undefined;
    /** Written for each new instance of a prefab that has attributes. */
    @writeNotify pre: PnodeInstance | undefined = undefined;
}

/** Maps entities to the `uname` of their instance, and back. */
export class PreferbEntytyIndex extends Component {
    @writeNotify _value = 0;
    private readonly unames = new Map<number, string>();
    private readonly entities = new Map<string, number>();

    addEntry(entity: number, uname: string) {
        this.unames.set(entity, uname);
        this.entities.set(uname, entity);
        this._value = entity;
    }

    getEntryByUname(uname: string) {
        return this.entities.get(uname);
    }

    getUnameByEntry(entity: number) {
        return this.unames.get(entity);
    }

    destroy(entity: number) {
        const uname = this.unames.get(entity);
        this.unames.delete(entity);
        if (uname !== undefined && this.entities.get(uname) === entity) this.entities.delete(uname);
    }
}

/** The terrain id that an entity has entered last. Writing it notifies no listeners. */
export class LocIndexC extends Component {
    /** Set when steps through places without listeners are skipped. Reading `value` then computes the id. */
    passing: { position: PositionC; grid: HexGrid } | undefined;

    constructor(private entered = 0) {
        super();
    }

    get value() {
        this.catchUp();
        return this.entered;
    }

    set value(id: number) {
        this.passing = undefined;
        this.entered = id;
    }

    /** The stored id. Reading it doesn't compute skipped steps. */
    get stored() {
        return this.entered;
    }

    catchUp() {
        if (!this.passing) return;
        const { position, grid } = this.passing;
        const [x, y, z] = position.value;
        this.entered = grid.rayCasterTerrainIDWithWorldPos(x, y, z);
    }
}

/** The grid that an entity moves on. */
export class GridC extends Component {
    /** Cached, since every step of a movement reads it. */
    private found: HexGrid | undefined;

    constructor(private gridName = HexUtil.DEFAULT_GRID_NAME) {
        super();
    }

    get value() {
        return this.gridName;
    }

    set value(name: string) {
        this.gridName = name;
        this.found = undefined;
    }

    get grid(): HexGrid | undefined {
        this.found ??= HexUtil.getMGrid(this.gridName);
        return this.found;
    }
}

const MAX_REFERENCES = 7;

/** Base class for the data that a world stores about a grid. The grid must already exist. */
export class Grid {
    hexGrid: HexGrid;

    constructor(name = HexUtil.DEFAULT_GRID_NAME) {
        const grid = HexUtil.getMGrid(name);
        if (!grid) throw new Error(`there is no grid ${name} yet`);
        this.hexGrid = grid;
    }
}

/** One byte for each terrain id: information in the high four bits, a reference count of up to 7 in the low four. */
export class MoveGrid extends Grid {
    cells: Uint8Array;

    constructor(name?: string) {
        super(name);
        this.cells = this.hexGrid.terrain ?? new Uint8Array(0);
    }

    getCellId(x: number, z: number): number {
        return this.hexGrid.rayCasterTerrainIDWithWorldPos(x, 0, z);
    }

    getCellPos(id: number): Position | undefined {
        return this.hexGrid.getPositionByTerrainID(id);
    }

    getCellNear(id: number, out: number[]) {
        this.hexGrid.getNearTerrainIDByTerrainID(id, out);
    }

    getCellById(id: number): HexCell | undefined {
        return this.hexGrid.getCellByTerrainID(id);
    }

    getCellData(id: number): number {
        return this.cells[id];
    }

    getCellInfo(id: number): number {
        return this.cells[id] >>> 4;
    }

    getCellRefCount(id: number): number {
        return this.cells[id] & 15;
    }

    plusCellRef(id: number) {
        if (this.getCellRefCount(id) < MAX_REFERENCES) this.cells[id]++;
    }

    deduceCellRef(id: number) {
        if (this.getCellRefCount(id) > 0) this.cells[id]--;
    }
}

/** An entity has entered or left a place that another entity listens to. */
export interface GridEvent {
    listenId: number;
    entryId: number;
    enter: boolean;
}

/** The entities that listen to a place. Destroyed ones aren't removed. */
export class Listen {
    entitys = new Set<number>();
}

/** Notifies entities when another entity enters or leaves a place that they listen to. */
export class ListenGrid extends Grid {
    @writeNotify _event: GridEvent | undefined = undefined;
    /** Called before a place gets its first listener. */
    beforeFirstListener: (() => void) | undefined;
    /** Listeners by terrain id; undefined where there have never been any. */
    readonly listens: (Listen | undefined)[];

    constructor(name?: string) {
        super(name);
        this.listens = new Array(this.hexGrid.terrainMap.length).fill(undefined);
    }

    /** Makes an entity listen to a place. Ignores ids without a cell, since no path leads to them. */
    addListen(entity: number, terrainId: number) {
        if (!this.hexGrid.getCellByTerrainID(terrainId)) return;
        if (!this.hasListeners(terrainId)) {
            this.beforeFirstListener?.();
            this.listens[terrainId] = new Listen();
        }
        this.listens[terrainId]?.entitys.add(entity);
    }

    hasListeners(terrainId: number) {
        return this.listens[terrainId] !== undefined;
    }

    notify(entity: number, oldId: number, newId: number) {
        if (oldId === newId) return;
        this.addEvents(newId, entity, true);
        this.addEvents(oldId, entity, false);
    }

    addEvent(event: GridEvent) {
        this._event = event;
    }

    private addEvents(terrainId: number, entryId: number, enter: boolean) {
        const listen = this.listens[terrainId];
        if (!listen) return;
        for (const listenId of listen.entitys) this.addEvent({ listenId, entryId, enter });
    }
}
