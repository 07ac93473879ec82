import { ReadyCmdC } from 'app_b/fight/component/round';
import { GlobalReady, GlobalRound } from 'app_b/fight/single/round';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

/** Lets a round begin when all entities with a `ReadyCmdC` are ready, or after a timeout. */
export class RoundReadyTimeoutSys {
    @listenModify(GlobalRound)
    @read(FrameTime)
    @write(GlobalReady)
    ready(_event: ModifyEvent, [{ data: frame }]: [Single<FrameTime>], [{ data: ready }]: [Single<GlobalReady>]) {
        ready.nextTime = frame.curTime + ready.timeout;
    }

    @read(FrameTime, GlobalRound, [Entity, ReadyCmdC])
    @write(GlobalReady)
    run(
        [{ data: frame }, { data: round }, commands]: [Single<FrameTime>, Single<GlobalRound>, Multi<ReadyCmdC>],
        [{ data: ready }]: [Single<GlobalReady>],
    ) {
        if (ready.round === round.count) return;
        const allReady = () => [...commands.iter().values()].every(({ arr }) => arr.length > 0);
        if (frame.curTime > ready.nextTime || allReady()) ready.round = round.count;
    }
}
