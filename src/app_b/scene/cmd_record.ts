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

/** What lunch has begun goes on in the noon break, which has nothing new for them: they would stand still until a lesson. */
const LUNCH: Partial<Record<number, string>> = {
    [NpcType.stu]: 'go_diningroom_lineup',
    [NpcType.tea]: 'go_processing_jobs',
    [NpcType.dep]: 'go_processing_jobs',
    [NpcType.fin]: 'go_counter',
};

/** Everybody whom the snapshot names comes back, in its order and under the same names. */
function bringBackCharacters(world: World) {
    const roster = world.single(NpcStoreC);
    const positions = world.single(NpcStorePositionC);
    const creation = world.single(NpcCreateCmdC);
    const schoolState = world.single(GlobalSchoolState).get();
    // The bell that has just closed the school sent those home who hadn't enrolled.
    const newcomers = schoolState === 'leave_school' ? 'go_schoolgate' : 'go_enrolment';
    // The first guide leads its pupils itself.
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

/** The wages count once everybody is back: the hours that are played again cost what they cost. */
function countWages(world: World) {
    updateSchoolEconomyInfo(world.single(EconomyC), world.single(DecorationStoreC), world.single(NpcStoreC));
}

/** Brings a school from its snapshot to where the player left it, and then to life. */
export const LoadScene = {
    firstLoad(world: World) {
        world.single(FirstInitSceneNodeLibCmdC).load();
    },

    async nextCmdRecord(world: World, hasScreen = true): Promise<void> {
        // Before the recorder is there: it would write its own, empty log over this one.
        const log = await readLog();
        bringBackCharacters(world);
        countWages(world);
        let told: Promise<void> | undefined;
        initCmdRecord(world, [...save_con.NEED_SAVE_CMD], saveLog, '', () => {
            told = save_con.setCmdListAside();
        });
        world.single(RecordLoadCmd).load(log);
        await told;
        await WorldBase.registerLiveSys(hasScreen);
        world.single(LoadSceneModelRenderCmdC).load();
        world.single(LastLoadSceneModelCmdC).load();
    },
};
