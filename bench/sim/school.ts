import { makeGridDescription } from 'content/grid/data';
import { makeScene } from 'zu_common/scene/util/scene.fixture';
import { Rand } from 'zu_utils/math/rand';

const PEOPLE = 60;

/** Frames between two bells. Each bell sends all people to random places, and they walk for about 30% of the day. */
export const BELL_INTERVAL = 2_500;

/** Opens a school with the real floor plan, in which people only walk. */
export function openSchool() {
    const scene = makeScene(makeGridDescription());
    const rand = new Rand(7);
    const places = scene.grid.list.filter(({ attrKeys }) => attrKeys.length > 0).map(({ terrainID }) => terrainID);
    const anyPlace = () => places[rand.nextInt(0, places.length - 1)];
    scene.grid.preparePaths(places);
    const people = Array.from({ length: PEOPLE }, () => scene.addPerson(anyPlace()));
    return {
        ...scene,
        ringBell() {
            for (const id of people) scene.send(id, anyPlace());
        },
    };
}
