import { getMap } from 'app_a/util/cfg_map';
import {
    byused_preformed_matching,
    lineup_preformed_matching,
} from 'app_b/cfg/preformed_matching/preformed_matching.struct';

interface Rule {
    identity: string;
    /** If empty, the place's name up to its last "$" is used. */
    typeId: string;
}

export interface LineRule extends Rule {
    capacity: number;
    listenType: string;
    hasPoint: boolean;
    uname: string;
}

export interface FacilityRule extends Rule {
    usedName: string;
}

/** Decides which places are queues and which are facilities. The first expression that matches the name counts. */
export const MatchingManage = {
    lineupByusedListen: new Map<RegExp, LineRule | FacilityRule>(),

    init() {
        MatchingManage.lineupByusedListen = new Map();
        for (const table of [getMap(lineup_preformed_matching), getMap(byused_preformed_matching)]) {
            for (const row of table?.values() ?? []) {
                MatchingManage.lineupByusedListen.set(new RegExp(row.regexp), row);
            }
        }
    },
};
