import { canteen } from './canteen';
import { classroom } from './classroom';
import { doors } from './doors';
import { bubbles } from './effects/bubbles';
import { rewards } from './effects/rewards';
import { scenes } from './effects/scenes';
import { sparks } from './effects/sparks';
import { gardens } from './gardens';
import { glows } from './glow';
import { ground } from './ground';
import type { Models } from './kit/furniture';
import { office } from './office';
import { playground } from './playground';
import { plots } from './plots';
import { rooms } from './rooms';
import { library, netCafe, shop } from './shop';
import { washroom } from './washroom';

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
