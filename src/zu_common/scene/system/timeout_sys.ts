import { nextTimeCmp } from 'zu_common/scene/component/common';
import { FrameTime, Timeout, type Timer } from 'zu_common/scene/single/global';
import { reportFault } from 'zu_common/scene/util/fault';
import { listenModify, type ModifyEvent, read, type Single, type World, write } from 'zu_utils/util/ecs';
import { Heap } from 'zu_utils/util/heap';

/** Maximum `chain` of a timer. A longer chain is treated as an endless loop. */
const MAX_CHAIN = 1000;

/** Calls the due timers in each frame. */
export class TimeoutSys {
    heap = new Heap<Timer>(nextTimeCmp);
    declare private world: World;
    private running: Timer | undefined;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(Timeout)
    @read(FrameTime, Timeout)
    listen(_event: ModifyEvent, [{ data: frame }, { data: timeout }]: [Single<FrameTime>, Single<Timeout>]) {
        const timer = timeout.value;
        if (!timer) return;
        const delay = timer.timeout || 0;
        timer.nextTime ||= frame.count + Math.trunc(delay / frame.frameInterval);
        timer.chain = this.running && timer.nextTime <= frame.count ? this.running.chain + 1 : 0;
        this.heap.insert(timer);
    }

    @write(FrameTime)
    run(_world: World, [{ data: frame }]: [Single<FrameTime>]) {
        const { heap } = this;
        for (let timer = heap.get(); timer && timer.nextTime <= frame.count; timer = heap.get()) {
            heap.pop();
            this.running = timer;
            try {
                if (timer.chain > MAX_CHAIN) throw new Error('sets itself again without end');
                timer.run(this.world);
            } catch (error) {
                reportFault('timer', error);
            }
        }
        this.running = undefined;
    }

    clone() {
        const copy = new TimeoutSys();
        copy.heap.array = this.heap.array.map((timer) => timer.clone());
        return copy;
    }
}
