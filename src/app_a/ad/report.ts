import { recordWatchAdData } from 'app_a/cmd/server/ad_db.topic';
import { AdResult } from 'app_a/struct/sdb_role.struct';
import { GateWay } from 'zu_common/gateway/index';
import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_a/ad/report';

/** Reports the result of a video to the server. The player's reward doesn't depend on this report. */
export const reportAd = (adType: string, isWatched: boolean): void => {
    GateWay.request(recordWatchAdData, new AdResult({ adType, state: isWatched })).catch((error) => {
        if (ZUSYS.Log.cc.warn(MODULE))
            ZUSYS.Log.log(`the result of the video "${adType}" could not be reported`, error);
    });
};
