import { RecordLoadCmd } from 'zu_common/scene/single/global';
import { appendSystems, initCmdRecord } from 'zu_common/scene/util/init_util';
import { BELL_INTERVAL, openSchool } from './school';

const FRAMES = 58_000;

/** Runs in a page. Returns the time in milliseconds that a start takes to replay `FRAMES` frames. */
function replay() {
    const { world, frame, ringBell } = openSchool();
    world.registerSystem('bell', {
        run() {
            if (frame.count % BELL_INTERVAL === 1) ringBell();
        },
    });
    appendSystems(world, '', 'bell');
    initCmdRecord(world, [], () => {}, '');
    const start = performance.now();
    world.single(RecordLoadCmd).load({ saveTime: 0, saveFram: FRAMES, count: 0, bin: new Uint8Array() });
    return performance.now() - start;
}

Object.assign(globalThis, { replay });
