import { save_con } from 'app_a/cmd/data_con';
import { BuffUpdataCmdSingle } from 'app_b/ecs/component/school_cmd_c';
import { RevenueTimeStampCmdC } from 'app_b/ecs/component/school_fun_c';
import { initCfg1 } from 'app_b/ecs/utils/cfg_tool';
import { CardInfoSingle } from 'app_b/scene/component/school_c';
import { NpcSkillList } from 'app_b/scene/manage/npc_skill_manage';
import { saveLog } from 'app_b/scene/system/school_save_sys';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { initCfg } from 'app_c/ecs/system/logic_util';
import { prepareSchool } from 'content/school/prepared';
import { CmdRecord, FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { foreStart } from 'zu_common/scene/util/init_util';
import { ZUSYS } from 'zu_sys/index';
import { isInBackground as isHostAway } from 'zu_sys/setup/background';
import { BGMusic } from 'zu_utils/res/sound';
import type { World } from 'zu_utils/util/ecs';
import { WorldBase } from './world_base_regist';

/** Whether the clock has been stopped because the app is in the background. Only then does `onResume` restart it. */
let isHidden = false;
export const isAway = () => isHidden;

const APP_EVENTS: Record<string, (world: World) => void> = {
    onPause(world) {
        BGMusic.setMuted(true);
        if (world.single(PauseSingle).isPause) return;
        isHidden = true;
        pauseFrameTime(true);
    },
    onResume() {
        BGMusic.setMuted(false);
        if (!isHidden) return;
        isHidden = false;
        pauseFrameTime(false);
    },
    onDestroy() {
        ZUSYS.Native.Upload.tapdb_clear_user();
    },
};

/** Passes the app's events to the current school. Always the same function, so that it is registered only once. */
const forwardAppEvent = (event: string) => APP_EVENTS[event]?.(SceneMap.world);

/** Restores the player's cards. Their effects aren't saved, but calculated again. */
async function restoreCards(world: World) {
    await save_con.restoreCards(world);
    const update = world.single(BuffUpdataCmdSingle);
    for (const card of world.single(CardInfoSingle).getCardInfo().keys()) update.info = card;
}

/** Frame in which a new school opens: 07:16 on its first day. */
const FIRST_FRAME = 13625;

/** Begins the school of a new player, which starts with the first guide. */
export function beginNewSchool(world: World) {
    world.single(FrameTime).count = FIRST_FRAME;
}

/** Interval at which the log is saved, since a browser can close the page before the last write has finished. */
const SAVE_INTERVAL_MS = 3000;

/**
 * Saves the log regularly while the clock runs, and the time while the game is in the foreground: an absence is counted
 * from that time, since the school can earn nothing for minutes although the player is there.
 */
function saveRegularly(world: World) {
    const { data: frame } = world.fetchData(FrameTime);
    let savedFrame = frame.count;
    setInterval(() => {
        if (frame.count !== savedFrame) {
            savedFrame = frame.count;
            saveLog(savedFrame, world.single(CmdRecord));
        }
        if (!isHostAway()) world.single(RevenueTimeStampCmdC).storage();
    }, SAVE_INTERVAL_MS);
}

/** The current school. */
export const SceneMap = {
    world: undefined as unknown as World,

    /**
     * Creates the school from the last snapshot. The tables and the grid must be loaded.
     *
     * @param begin prepares a new school if there is no snapshot. Must always do the same, since a log may build on it
     */
    async start(begin: (world: World) => void = prepareSchool): Promise<World> {
        initCfg1();
        await initCfg();
        const world = WorldBase.init();
        SceneMap.world = world;
        ZUSYS.Native.App.registerAppLifeListener(forwardAppEvent);
        NpcSkillList.init();
        WorldBase.prepareBeforeData();
        WorldBase.registerDataStoreC();
        await save_con.readSnapShotFromFile(world);
        if (world.single(FrameTime).count === 0) begin(world);
        WorldBase.registerFunctionalityC();
        WorldBase.registerRecordCmdC();
        WorldBase.registerSceneC();
        await WorldBase.registerProjectG();
        WorldBase.seedDice(await save_con.getRandomSeed());
        await restoreCards(world);
        return world;
    },

    /** Starts the simulation in real time. */
    foreStart() {
        saveRegularly(SceneMap.world);
        const started = foreStart(SceneMap.world);
        if (isHostAway()) APP_EVENTS.onPause(SceneMap.world);
        return started;
    },
};
