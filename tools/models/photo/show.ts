import { parseArgs } from 'node:util';
import { makeModels } from './files';
import { schoolThings } from './school';
import { type Photo, Photographer, type Thing } from './shoot';

/**
 * Photographs models under the school's camera:
 *   npx tsx tools/models/photo/show.ts cladesk,cladesk_2,cladesk_3 desks.png
 *   npx tsx tools/models/photo/show.ts school school.png --at 29,15 --size 17 --level 3 --night 1
 * "school" shows the school with all rooms, "new" that of a new game. An effect can be followed by a clip's name and
 * the progress in it, from 0 to 1: eff_money:eff_money:0.5
 */
const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
        at: { type: 'string', default: '0,0' },
        size: { type: 'string' },
        level: { type: 'string', default: '1' },
        night: { type: 'string', default: '0' },
        width: { type: 'string', default: '1000' },
        height: { type: 'string', default: '1000' },
    },
});
const [what, path = 'models.png'] = positionals;
const night = Number(values.night);
const SPACE = 2.2;

/** Places models side by side on the screen, for a camera with a yaw of 125 degrees. */
function inARow(names: string[]): Thing[] {
    const yaw = (125 * Math.PI) / 180;
    return names.map((name, i) => {
        const [id, clip, share = '0.5'] = name.split(':');
        const far = (i - (names.length - 1) / 2) * SPACE;
        return {
            id,
            at: [Math.cos(yaw) * far, 0, -Math.sin(yaw) * far],
            moments: clip ? [[clip, Number(share)]] : [],
        };
    });
}

const isSchool = what === 'school' || what === 'new';
const names = what.split(',');
const [x, z] = values.at.split(',').map(Number);
const size = Number(values.size ?? (isSchool ? 21 : Math.max(2, (names.length * SPACE) / 2)));
const photo: Photo = {
    things: isSchool
        ? schoolThings(what === 'new' ? 'start' : 'all', Number(values.level) as 1 | 2 | 3, night > 0)
        : inARow(names),
    at: [x, z],
    size,
    width: Number(values.width),
    height: Number(values.height),
    night,
    background: isSchool ? undefined : '#F3DDB8FF',
    shadowMap: 2048,
    depth: size > 20 ? 130 : 65,
};

const photographer = await Photographer.open(await makeModels());
console.log(path, await photographer.take(photo, path));
await photographer.close();
