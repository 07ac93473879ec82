import { save_con } from 'app_a/cmd/data_con';
import { BuffUpdataCmdSingle } from 'app_b/ecs/component/school_cmd_c';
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

/** Whether the clock stands because the app has left the foreground. Who else stopped it also lets it go on. */
let isHidden = false;
export const isAway = () => isHidden;

const LIFE: Record<string, (world: World) => void> = {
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

/** However often a school is made in a run, only the one that is there hears of it. */
const followLife = (event: string) => LIFE[event]?.(SceneMap.world);

/** The album is saved, what its cards do is worked out again. */
async function restoreCards(world: World) {
    await save_con.restoreCards(world);
    const update = world.single(BuffUpdataCmdSingle);
    for (const card of world.single(CardInfoSingle).getCardInfo().keys()) update.info = card;
}

/** A new school opens at 07:16 of its first day. */
const FIRST_FRAME = 13625;

/** The first school of a player whom the guide will lead. */
export function beginNewSchool(world: World) {
    world.single(FrameTime).count = FIRST_FRAME;
}

/** In milliseconds. Some browsers end a page before what it writes last is written: no more than this is lost there. */
const KEEP_AFTER = 3000;

/** Keeps how far the school has come, if it has. */
function followClock(world: World) {
    const { data: frame } = world.fetchData(FrameTime);
    let kept = frame.count;
    setInterval(() => {
        if (frame.count === kept) return;
        kept = frame.count;
        saveLog(kept, world.single(CmdRecord));
    }, KEEP_AFTER);
}

/** The one school of this run. */
export const SceneMap = {
    world: undefined as unknown as World,

    /**
     * Makes the school as the last snapshot has it. The tables and the grid have to be there.
     *
     * @param begin fills the stores where there is no snapshot. It does the same at each start: a log may build on it
     */
    async start(begin: (world: World) => void = prepareSchool): Promise<World> {
        initCfg1();
        await initCfg();
        const world = WorldBase.init();
        SceneMap.world = world;
        ZUSYS.Native.App.registerAppLifeListener(followLife);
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

    /** Lets the school live in real time. */
    foreStart() {
        followClock(SceneMap.world);
        const started = foreStart(SceneMap.world);
        if (isHostAway()) LIFE.onPause(SceneMap.world);
        return started;
    },
};
