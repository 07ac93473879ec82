import { GlobalReady, GlobalRound } from 'app_b/fight/single/round';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';

/** Lets each round begin immediately, without waiting for `ReadyCmdC`. */
export class RoundAutoReadySys {
    @listenModify(GlobalRound)
    @read(GlobalRound)
    @write(GlobalReady)
    ready(_event: ModifyEvent, [{ data: round }]: [Single<GlobalRound>], [{ data: ready }]: [Single<GlobalReady>]) {
        ready.round = round.count;
    }
}
