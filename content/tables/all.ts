import { baseTables } from './base';
import { bookTables } from './books';
import { buildingTables } from './buildings';
import { cafeTables } from './cafe';
import { cardTables } from './cards';
import { dayTables } from './day';
import { eventTables } from './events';
import { facilityTables } from './facilities';
import { fightTables } from './fight';
import { queueTables } from './queues';
import { quizTables } from './quiz';
import type { Table } from './rows';
import { showTables } from './shows';
import { staffTables } from './staff';
import { talkTables } from './talk';
import { taskTables } from './tasks';

export const tables: Table[] = [
    ...baseTables,
    ...staffTables,
    ...dayTables,
    ...queueTables,
    ...buildingTables,
    ...facilityTables,
    ...showTables,
    ...eventTables,
    ...taskTables,
    ...cardTables,
    ...bookTables,
    ...cafeTables,
    ...fightTables,
    ...quizTables,
    ...talkTables,
];
