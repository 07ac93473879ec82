import { ClassroomBindStoreC, type ClassroomPosts } from 'app_b/ecs/component/class_store_c';
import { AppointNpcCmdC, NpcCreateCmdC, RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { AreaRoomUnlockCmd } from 'app_b/ecs/component/school_cmd_c';
import { SceneDataUpdateLoadCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { EconomyC } from 'app_b/scene/component/school_c';
import { areaLockSuccess } from 'app_b/utils/school_scene_tool';
import { NodeLib } from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { listenModify, type World } from 'zu_utils/util/ecs';

const PRICE = 100;

/** The least that makes characters, hires, appoints and builds, for a school that has no rules of its own yet. */
export class FewRules {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    private get<T extends object>(single: new () => T) {
        return this.world.fetchData(single).data as T;
    }

    @listenModify(RecruitNpcCmdC)
    hire() {
        const { npcType, id } = this.get(RecruitNpcCmdC).info!;
        const creation = this.get(NpcCreateCmdC);
        creation.createNpcInitInfo.cfgId = id;
        creation.createNpc(null, npcType);
        this.get(EconomyC).spendInfoUpdata(getSubjectCfg(npcType)!.get(id)!.pay);
        this.get(CurrencyStoreC).changeMoney(PRICE, false);
    }

    @listenModify(AppointNpcCmdC)
    appoint() {
        const { classRoom, subject, npcId } = this.get(AppointNpcCmdC).appointInfo;
        this.get(ClassroomBindStoreC).set(`school01$cla0${classRoom}`, subject as keyof ClassroomPosts, npcId!);
    }

    @listenModify(AreaRoomUnlockCmd)
    build() {
        const { uname } = getRoomPlanCfg(this.get(AreaRoomUnlockCmd).info.areaPrefix!)!;
        const [decoration, economy] = [this.get(DecorationStoreC), this.get(EconomyC)];
        const [destroy, load] = [this.get(PreferbEntytyDestroyCmdC), this.get(SceneDataUpdateLoadCmdC)];
        areaLockSuccess(uname, [decoration, destroy, load, economy], [this.get(NodeLib)]);
        this.get(CurrencyStoreC).changeMoney(PRICE, false);
    }
}
