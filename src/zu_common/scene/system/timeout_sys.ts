import { nextTimeCmp } from 'zu_common/scene/component/common';
import { FrameTime, Timeout, type Timer } from 'zu_common/scene/single/global';
import { reportFault } from 'zu_common/scene/util/fault';
import { listenModify, type ModifyEvent, read, type Single, type World, write } from 'zu_utils/util/ecs';
import { Heap } from 'zu_utils/util/heap';

/** More timers than this never end in one frame: one of them sets itself again without delay. */
const MAX_CALLS = 10_000;

/** Calls timers in the frame in which they are due. */
export class TimeoutSys {
    heap = new Heap<Timer>(nextTimeCmp);
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(Timeout)
    @read(FrameTime, Timeout)
    listen(_event: ModifyEvent, [{ data: frame }, { data: timeout }]: [Single<FrameTime>, Single<Timeout>]) {
        const timer = timeout.value;
        if (!timer) return;
        timer.nextTime ||= frame.count + Math.trunc(timer.timeout / frame.frameInterval);
        this.heap.insert(timer);
    }

    @write(FrameTime)
    run(_world: World, [{ data: frame }]: [Single<FrameTime>]) {
        const { heap } = this;
        let calls = 0;
        for (let timer = heap.get(); timer && timer.nextTime <= frame.count; timer = heap.get()) {
            heap.pop();
            try {
                if (++calls % MAX_CALLS === 0) throw new Error('sets itself again without end');
                timer.run(this.world);
            } catch (error) {
                reportFault('timer', error);
            }
        }
    }
}
