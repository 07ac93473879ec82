/*
 * Derives the game time from the frame clock, writes it to `TimelineC`, and orders the removal of
 * the students when a term begins. `setup` has to come before `run`, since it stores the second
 * against which changes are detected.
 */
import { NpcType } from 'app_b/constant/npc_con';
import { NpcDestroyCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { timeAfter } from 'app_b/utils/school_time_tool';
import { FrameTime } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { type Single, type World, write } from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/system/school_time_sys';

/** Updates `TimelineC` once per game second, without skipping any, at every speed. */
export class TimeSys {
    private total = 0;

    /** Restores the saved time without notifying listeners. */
    setup(world: World) {
        this.total = secondsOf(world.single(FrameTime));
        const { ter, day, sec } = timeAfter(this.total);
        const { schoolTimeInfo } = world.single(TimelineC);
        // A day of 0 gives way to the one already in the timeline, so a new school at frame 0
        // starts on day 1.
        Object.assign(schoolTimeInfo, { ter, day: day || schoolTimeInfo.day, sec });
    }

    @write(FrameTime, TimelineC, NpcDestroyCmdC)
    run(
        _world: World,
        [{ data: frame }, { data: timeline }, { data: destroy }]: [
            Single<FrameTime>,
            Single<TimelineC>,
            Single<NpcDestroyCmdC>,
        ],
    ) {
        const total = secondsOf(frame);
        // Many frames share a second, and listeners should hear of it once.
        if (total === this.total) return;
        this.total = total;
        // Read before `updateTime`, which is given the new term.
        const lastTerm = timeline.schoolTimeInfo.ter;
        const { ter, day, sec } = timeAfter(total);
        timeline.updateTime(sec, day, ter);
        if (ter === lastTerm) return;
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('学期更新', ter);
        // Follows the time update, so that listeners of the command already find the new term, for
        // example total second 1441 for term 2.
        destroy.info = { npcType: NpcType.stu };
    }
}

function secondsOf({ curTime }: FrameTime): number {
    // Rounds up, so second 219 lasts from just after 218000 ms to 219000 ms.
    return Math.ceil(curTime / 1000);
}
