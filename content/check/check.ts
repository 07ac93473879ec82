import { fightersKnowTheirSkills } from './battle';
import { dayIsComplete, rolesKnowTheirStates } from './behaviour';
import { knownRowsExist, quizIsComplete, rowsCanBeFound, staffCanBeHired } from './lookups';
import { peopleHaveBodies, rulesFindTheirNodes, tablesNameNodes, tasksCanBeDone, wishesLeadSomewhere } from './names';
import { furnitureStandsInItsRoom, placesCanBeReached, placesDontShareAPoint, waitingPlacesAreOnGrid } from './places';
import { namesKeepTheirMeaning, prefabsAreWellFormed } from './prefabs';
import { queuesHavePlaces, usesEnd } from './queues';
import { type Check, School, type Sources } from './school';
import { animationsExist, effectsExist, iconsExist } from './shows';
import { booksCanBeRead, cardsWork, facilitiesCanGrow, roomViewsOpen, schoolCanBeCompleted, tasksEnd } from './steps';
import { dialoguesAreComplete } from './talk';

const checks: Check[] = [
    prefabsAreWellFormed,
    namesKeepTheirMeaning,
    rowsCanBeFound,
    knownRowsExist,
    quizIsComplete,
    rulesFindTheirNodes,
    tablesNameNodes,
    tasksCanBeDone,
    wishesLeadSomewhere,
    peopleHaveBodies,
    placesCanBeReached,
    furnitureStandsInItsRoom,
    placesDontShareAPoint,
    waitingPlacesAreOnGrid,
    queuesHavePlaces,
    usesEnd,
    rolesKnowTheirStates,
    dayIsComplete,
    effectsExist,
    animationsExist,
    iconsExist,
    staffCanBeHired,
    facilitiesCanGrow,
    schoolCanBeCompleted,
    roomViewsOpen,
    cardsWork,
    booksCanBeRead,
    tasksEnd,
    dialoguesAreComplete,
    fightersKnowTheirSkills,
];

/** Runs all checks on the content, and returns their error messages. */
export function checkSchool(sources: Sources): string[] {
    const school = new School(sources);
    return checks.flatMap((check) => [...check(school)]);
}
