import { makeGridDescription } from 'content/grid/data';
import { makeScene } from 'zu_common/scene/util/scene.fixture';
import { Rand } from 'zu_utils/math/rand';

const PEOPLE = 60;

/** So often everybody is sent to another place: for a third of the day they are under way. */
export const BELL = 2_500;

/** A school on the real floor plan, in which people do nothing but walk. */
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
