type Triple = [x: number, y: number, z: number];

/** One node of a prefab, in the field order that the scene reads. */
export type Row = [
    isRoot: 0 | 1,
    index: number,
    pid: string,
    nodeName: string,
    meshName: '',
    position: Triple,
    rotation: Triple,
    scaling: Triple,
    children: number[],
    attributeKeys: string[],
    attributeValues: string[],
];

export type Prefab = Row[];
export type Attributes = Record<string, string>;

export interface Node {
    name: string;
    /** Id of a prefab or model. Without one, the node has no model and can't be found by its full name. */
    pid?: string;
    at?: Triple;
    /** Degrees about y. */
    turn?: number;
    scale?: Triple;
    attributes?: Attributes;
}

const toRow = (
    { name, pid = '', at = [0, 0, 0], turn = 0, scale = [1, 1, 1], attributes = {} }: Node,
    i: number,
): Row => [
    0,
    i + 1,
    pid,
    name,
    '',
    at,
    [0, (turn * Math.PI) / 180, 0],
    scale,
    [],
    Object.keys(attributes),
    Object.values(attributes),
];

/**
 * Creates the rows of a prefab. `attributes` belong to the root row. If they are empty, a placed instance doesn't
 * become an entity.
 */
export function prefab(id: string, attributes: Attributes, nodes: Node[], rootName = id): Prefab {
    const root: Row = [1, 0, id, rootName, '', [0, 0, 0], [0, 0, 0], [1, 1, 1], nodes.map((_, i) => i + 1), [], []];
    root[9] = Object.keys(attributes);
    root[10] = Object.values(attributes);
    return [root, ...nodes.map(toRow)];
}
