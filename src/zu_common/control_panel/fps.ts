/*
 * Measures the frame rate over windows of at least one second while the panel is active, and
 * passes it to the feed as a text with the lowest rate of a single frame. While the panel is
 * inactive, the frame callback keeps `windowStart` at 0, which makes `count` start afresh later.
 */
import { now } from 'zu_utils/lang/time';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { ControlPanel, type Feed } from './main';

const WINDOW_MS = 1000;
const MAX_FPS = 60;

/** Counts the frames per second while the panel is visible. */
export class FPS {
    static fps = 0;
    private static lowest = MAX_FPS;
    private static frames = 0;
    private static windowStart = 0;
    private static lastTime = 0;

    static Init(feed: Feed) {
        getGlobal().setPermanentBefore(() => {
            if (ControlPanel.isActive) FPS.count(feed);
            else FPS.windowStart = 0;
        });
    }

    static getFormatStr() {
        return `FPS: ${FPS.fps}  Min: ${Math.floor(FPS.lowest)}`;
    }

    private static count(feed: Feed) {
        const time = now();
        // The panel has just appeared: reports 0 once, and measures from this frame on.
        if (FPS.windowStart === 0) Object.assign(FPS, { frames: 0, lastTime: 0 });
        FPS.frames++;
        // A gap of 50 ms between two frames counts as 20 frames per second.
        FPS.lowest = Math.min(FPS.lowest, 1000 / (time - FPS.lastTime));
        FPS.lastTime = time;
        const passed = time - FPS.windowStart;
        if (passed < WINDOW_MS) return;
        // Divides by the time that really passed: 30 frames in 1200 ms give 25.
        FPS.fps = Math.floor((1000 * FPS.frames) / passed);
        FPS.windowStart = time;
        FPS.frames = 0;
        feed(FPS.getFormatStr());
        FPS.lowest = MAX_FPS;
    }
}
