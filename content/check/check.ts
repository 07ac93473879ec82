import { fightersKnowTheirSkills } from './battle';
import { dayIsComplete, rolesKnowTheirStates } from './behaviour';
import { knownRowsExist, quizIsComplete, rowsCanBeFound, staffCanBeHired } from './lookups';
import { peopleHaveBodies, rulesFindTheirNodes, tablesNameNodes, tasksCanBeDone, wishesLeadSomewhere } from './names';
import { linesAreNumbered, placesCanBeReached, placesDontShareAPoint } from './places';
import { namesKeepTheirMeaning, prefabsAreWellFormed } from './prefabs';
import { linesHaveTheirPlaces, usesEnd } from './queues';
import { type Check, School, type Sources } from './school';
import { effectsExist, iconsExist, movementsExist } from './shows';
import { booksCanBeRead, cardsWork, facilitiesCanGrow, roomViewsOpen, schoolCanBeCompleted, tasksEnd } from './steps';
import { talksLeadOn } from './talk';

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
    placesDontShareAPoint,
    linesAreNumbered,
    linesHaveTheirPlaces,
    usesEnd,
    rolesKnowTheirStates,
    dayIsComplete,
    effectsExist,
    movementsExist,
    iconsExist,
    staffCanBeHired,
    facilitiesCanGrow,
    schoolCanBeCompleted,
    roomViewsOpen,
    cardsWork,
    booksCanBeRead,
    tasksEnd,
    talksLeadOn,
    fightersKnowTheirSkills,
];

/** Follows every name and number of the content; gives one message for each slip. */
export function checkSchool(sources: Sources): string[] {
    const school = new School(sources);
    return checks.flatMap((check) => [...check(school)]);
}
