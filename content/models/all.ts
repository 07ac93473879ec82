import { gardens } from 'content/models/campus/gardens';
import { glows } from 'content/models/campus/glow';
import { ground } from 'content/models/campus/ground';
import { bubbles } from 'content/models/effects/bubbles';
import { rewards } from 'content/models/effects/rewards';
import { scenes } from 'content/models/effects/scenes';
import { sparks } from 'content/models/effects/sparks';
import { canteen } from 'content/models/furniture/canteen';
import { classroom } from 'content/models/furniture/classroom';
import { office } from 'content/models/furniture/office';
import { playground } from 'content/models/furniture/playground';
import { library, netCafe, shop } from 'content/models/furniture/shop';
import { washroom } from 'content/models/furniture/washroom';
import type { Models } from 'content/models/kit/furniture';
import { doors } from 'content/models/rooms/doors';
import { plots } from 'content/models/rooms/plots';
import { rooms } from 'content/models/rooms/shells';

/** Models by the file that declares them, so that the build can reuse those whose file and imports haven't changed. */
export const families: Record<string, Models> = {
    'campus/ground': ground,
    'rooms/shells': rooms,
    'rooms/plots': plots,
    'rooms/doors': doors,
    'furniture/classroom': classroom,
    'furniture/canteen': canteen,
    'furniture/office': office,
    'furniture/shop': { ...shop, ...library, ...netCafe },
    'furniture/washroom': washroom,
    'furniture/playground': playground,
    'campus/gardens': gardens,
    'campus/glow': glows,
    'effects/bubbles': bubbles,
    'effects/sparks': sparks,
    'effects/scenes': scenes,
    'effects/rewards': rewards,
};

/** All models except people, by the name of their file. */
export const models: Models = Object.assign({}, ...Object.values(families));
