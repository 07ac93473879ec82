import { save_con } from 'app_a/cmd/data_con';
import { ClientDate } from 'app_a/util/client_date';
import { popNew } from 'app_a/util/open';
import { floatOperation } from 'app_a/util/tool';
import { GraduationNumC, LoginMainEndCmdC, RevenueTimeStampCmdC, SalaryStoreC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { FrameTime } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type World } from 'zu_utils/util/ecs';

const MODULE = 'app_c/ecs/system/offline_show_sys';

/** Shorter absences aren't reported. */
const MIN_ABSENCE_S = 180;

/** Records the school's money with the time, and reports to a returning player what has happened since. */
export class OfflineShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(RevenueTimeStampCmdC)
    updataProcessDb() {
        this.world.single(GraduationNumC).info = 0;
        this.note(this.world.single(CurrencyStoreC).hasCurrency());
    }

    private note(money: number) {
        save_con.saveOffTimeAndMoney(ClientDate.now(), this.world.single(FrameTime).count, money);
    }

    @listenModify(LoginMainEndCmdC)
    async popOfflinePage() {
        if (!this.world.single(LoginMainEndCmdC).state || this.world.single(NewBieStepStorC).isNewbie) return;
        const money = this.world.single(CurrencyStoreC).hasCurrency();
        const record = await save_con.readOffTimeAndMoney(this.world.single(FrameTime).count);
        if (!record) return;
        const seconds = record.time ? floatOperation(ClientDate.now() - record.time, 1000, 'div') : 0;
        // After a crash the save can be older than this record. The difference isn't a loss of the school.
        const income = record.flag ? money - record.money : 0;
        const salary = this.world.single(SalaryStoreC).info;
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('获取离线时长以及收益', seconds, income, salary);
        if (seconds >= MIN_ABSENCE_S || !record.flag) this.note(money);
        if (seconds < MIN_ABSENCE_S) return;
        const graduates = this.world.single(GraduationNumC);
        popNew('app_c-income-client-offlineIncome', { income, salary, stuNum: graduates.info });
        graduates.info = 0;
    }
}
