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

/** Every model of the school by the name of its file. */
export const models: Models = {
    ...ground,
    ...rooms,
    ...plots,
    ...doors,
    ...classroom,
    ...canteen,
    ...office,
    ...shop,
    ...library,
    ...netCafe,
    ...washroom,
    ...playground,
    ...gardens,
    ...glows,
    ...bubbles,
    ...sparks,
    ...scenes,
    ...rewards,
};
