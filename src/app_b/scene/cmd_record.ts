import { save_con } from 'app_a/cmd/data_con';
import { CmdsList } from 'app_a/struct/db_role.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC, NpcStorePositionC } from 'app_b/ecs/component/npc_store_c';
import { LastLoadSceneModelCmdC, LoadSceneModelRenderCmdC } from 'app_b/ecs/component/scene_fun_c';
import { FirstInitSceneNodeLibCmdC, GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { saveLog } from 'app_b/scene/system/school_save_sys';
import { updateSchoolEconomyInfo } from 'app_b/widget/economy/economy_tool';
import { type CmdLog, RecordLoadCmd } from 'zu_common/scene/single/global';
import { initCmdRecord } from 'zu_common/scene/util/init_util';
import type { World } from 'zu_utils/util/ecs';
import { reportFailure } from 'zu_utils/util/failure';
import { WorldBase } from './world_base_regist';

const MODULE = 'app_b/scene/cmd_record';

/**
 * Behaviour of characters that are restored during the noon break, by type. The tables define none for these types at
 * that time, so the characters would stand still until the next lesson.
 */
const LUNCH: Partial<Record<number, string>> = {
    [NpcType.stu]: 'go_diningroom_lineup',
    [NpcType.tea]: 'go_processing_jobs',
    [NpcType.dep]: 'go_processing_jobs',
    [NpcType.fin]: 'go_counter',
};

/** Creates all characters of the snapshot, in its order and with the same names. */
function restoreCharacters(world: World) {
    const roster = world.single(NpcStoreC);
    const positions = world.single(NpcStorePositionC);
    const creation = world.single(NpcCreateCmdC);
    const schoolState = world.single(GlobalSchoolState).get();
    // At the end of the school day, students who haven't enrolled go home.
    const newcomers = schoolState === 'leave_school' ? 'go_schoolgate' : 'go_enrolment';
    // The first guide controls its students itself.
    const isLunch = schoolState === 'afternoon' && !world.single(NewBieStepStorC).isNewbie;
    const duties = isLunch ? LUNCH : {};
    for (const [uname, type] of roster.needLoadNpcType) {
        const isStudent = type === NpcType.stu;
        const enrolled = isStudent && !!roster.checkEnrolmentMap(uname);
        const behavior = isStudent && !enrolled ? newcomers : (duties[type] ?? null);
        creation.createNpc(behavior, type, positions.get(uname), uname, enrolled);
    }
}

async function readLog(): Promise<CmdLog> {
    const reader = await save_con.readCmdListFromFile();
    try {
        const log = reader.head < reader.tail ? CmdsList.bonDecode(reader) : new CmdsList();
        return { saveTime: log.saveTime, saveFram: log.saveFram, count: log.count, bin: log.data };
    } catch (error) {
        reportFailure(MODULE, error);
        await save_con.setCmdListAside();
        return { saveTime: 0, saveFram: 0, count: 0, bin: new Uint8Array() };
    }
}

/** Calculates the wages once all characters are restored, because the replay pays the wages of the replayed hours. */
function countWages(world: World) {
    updateSchoolEconomyInfo(world.single(EconomyC), world.single(DecorationStoreC), world.single(NpcStoreC));
}

/** Restores a school: creates what the snapshot contains, replays the command log, and starts the live systems. */
export const LoadScene = {
    firstLoad(world: World) {
        world.single(FirstInitSceneNodeLibCmdC).load();
    },

    async nextCmdRecord(world: World, hasScreen = true): Promise<void> {
        // The log must be read before the recorder starts, which may overwrite it.
        const log = await readLog();
        restoreCharacters(world);
        countWages(world);
        let backup: Promise<void> | undefined;
        initCmdRecord(world, [...save_con.NEED_SAVE_CMD], saveLog, '', () => {
            backup = save_con.setCmdListAside();
        });
        world.single(RecordLoadCmd).load(log);
        await backup;
        await WorldBase.registerLiveSys(hasScreen);
        world.single(LoadSceneModelRenderCmdC).load();
        world.single(LastLoadSceneModelCmdC).load();
    },
};
