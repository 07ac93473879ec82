import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { FirstInitSceneNodeLibCmdC, SceneDataUpdateLoadCmdC } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { EconomyC, EmotionControlC } from 'app_b/scene/component/school_c';
import { ROOT_NODE_DATA } from 'app_b/tempdata/rootdata';
import { initSchoolMoodAccumulation } from 'app_b/utils/npc_fun_tool';
import { loadPreCmd } from 'app_b/utils/school_scene_tool';
import { initSchoolEconomyInfo } from 'app_b/widget/economy/economy_tool';
import { NodeLib } from 'zu_common/scene/component/scene_c';
import { SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/system/school_load_sys';
const SCHOOL = 'school01';

/** Creates the objects of the school: the permanent ones, the saved ones and those that are built later. */
export class SchoolLoadSys {
    @listenModify(FirstInitSceneNodeLibCmdC)
    @read(EmotionControlC, EconomyC, NpcStoreC)
    @write(SpriteCmd, NodeLib, DecorationStoreC)
    firstInitSceneNodeLib(
        _event: ModifyEvent,
        [{ data: emotions }, { data: economy }, { data: roster }]: [
            Single<EmotionControlC>,
            Single<EconomyC>,
            Single<NpcStoreC>,
        ],
        [{ data: sprite }, { data: lib }, { data: decoration }]: [
            Single<SpriteCmd>,
            Single<NodeLib>,
            Single<DecorationStoreC>,
        ],
    ) {
        lib.nodeMap = ROOT_NODE_DATA;
        loadPreCmd(sprite, SCHOOL, SCHOOL);
        // In the order in which they were built, so that a room exists before its furniture.
        for (const [uname, pid] of decoration.info.nodeTree) loadPreCmd(sprite, pid, uname);
        initSchoolMoodAccumulation(emotions);
        initSchoolEconomyInfo(economy, decoration, roster);
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('FirstInitSceneNodeLibCmdC ok ------ next : load cmdRecord');
    }

    @listenModify(SceneDataUpdateLoadCmdC)
    @read(SceneDataUpdateLoadCmdC)
    @write(SpriteCmd)
    updataScene(
        _event: ModifyEvent,
        [{ data: update }]: [Single<SceneDataUpdateLoadCmdC>],
        [{ data: sprite }]: [Single<SpriteCmd>],
    ) {
        const info = update.getInfo();
        if (!info) return;
        const pieces = 'pid' in info ? [[info.uname, info.pid]] : info;
        for (const [uname, pid] of pieces) loadPreCmd(sprite, pid, uname);
    }
}
