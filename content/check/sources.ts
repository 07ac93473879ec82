import { makeGridDescription } from 'content/grid/data';
import { makePrefabTable } from 'content/prefabs/table';
import { tables } from 'content/tables/all';
import type { Sources } from './school';

export const readSources = (grid = makeGridDescription()): Sources => ({
    tables,
    prefabs: makePrefabTable().flat(),
    grid,
});
