import { makePrefabTable } from 'content/prefabs/table';

/** Every prefab of the school, as the scene library takes them. */
export const ROOT_NODE_DATA = makePrefabTable();
