import { makePrefabTable } from 'content/prefabs/table';

/** All prefabs of the school, in the format of the scene library. */
export const ROOT_NODE_DATA = makePrefabTable();
