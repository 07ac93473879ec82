import { save_con } from 'app_a/cmd/data_con';
import { AdaptationManage } from 'app_a/root/adaptation';
import { ClientDate } from 'app_a/util/client_date';
import { popNew } from 'app_a/util/open';
import { floatOperation } from 'app_a/util/tool';
import { OFFLINE_TIME_MAX } from 'app_b/cfg/basics/basics.struct';
import { HOUR, MORNING, NIGHT, SECONDS } from 'app_b/constant/school_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { GraduationNumC, LoginMainEndCmdC, RevenueTimeStampCmdC, SalaryStoreC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { getProfit } from 'app_b/ecs/system/school_fun_sys';
import { BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { saveLog } from 'app_b/scene/system/school_save_sys';
import { NOTES_TOP } from 'app_b/scene/system/school_ui_sys';
import { guideNow } from 'app_b/utils/guide_tool';
import { CmdRecord, FrameTime, RecordLoadCmd } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type World } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const MODULE = 'app_c/ecs/system/offline_show_sys';

/** Shorter absences are neither paid nor reported. */
const MIN_ABSENCE_S = 180;
/** Average time between two hourly incomes, since there are none at night. */
const INCOME_INTERVAL_S = (HOUR * SECONDS) / (NIGHT - MORNING);

/** Records the school's money with the time. Pays a returning player what the school has earned since, and reports it. */
export class OfflineShowSys {
    declare private world: World;
    /** Time of the last record. */
    private noted = Number.POSITIVE_INFINITY;

    setup(world: World) {
        this.world = world;
        ZUSYS.Native.App.registerAppLifeListener((event) => {
            if (event === 'onResume') this.returnToOpenGame();
        });
    }

    @listenModify(RevenueTimeStampCmdC)
    updataProcessDb() {
        this.world.single(GraduationNumC).info = 0;
        this.note(this.world.single(CurrencyStoreC).hasCurrency());
    }

    private note(money: number) {
        const time = ClientDate.now();
        const frame = this.world.single(FrameTime).count;
        this.noted = time;
        // Runs as a microtask, so that a log with the income of an absence is saved first.
        queueMicrotask(() => save_con.saveOffTimeAndMoney(time, frame, money));
    }

    @listenModify(LoginMainEndCmdC)
    async popOfflinePage() {
        if (!this.world.single(LoginMainEndCmdC).state || this.world.single(NewBieStepStorC).isNewbie) return;
        const money = this.world.single(CurrencyStoreC).hasCurrency();
        const record = await save_con.readOffTimeAndMoney(this.world.single(FrameTime).count);
        if (!record) return;
        // The log is saved before the record. If the game was closed in between, the log contains the income until
        // `saveTime`, and the record an older amount.
        const { saveTime = 0 } = this.world.single(RecordLoadCmd).data ?? {};
        const start = money === record.money ? record.time : Math.max(record.time, saveTime);
        const seconds = start ? floatOperation(ClientDate.now() - start, 1000, 'div') : 0;
        // The player may leave again before the next record.
        this.noted = start || ClientDate.now();
        if (seconds >= MIN_ABSENCE_S || !record.flag) this.note(money);
        if (seconds < MIN_ABSENCE_S) return;
        this.ageCandidates(seconds);
        const graduates = this.world.single(GraduationNumC);
        // Read before the income is booked, which resets the counter.
        const stuNum = graduates.info;
        const { earned, wages } = this.earn(seconds);
        // After a crash the save can be older than this record. The difference isn't a loss of the school.
        const income = earned - wages + (record.flag ? money - record.money : 0);
        const salary = wages + this.world.single(SalaryStoreC).info;
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('获取离线时长以及收益', seconds, income, salary);
        popNew('app_c-income-client-offlineIncome', { income, salary, stuNum });
        graduates.info = 0;
    }

    /** Pays a player who comes back from another app or tab. Shows only notes, since a page may still be open. */
    private returnToOpenGame() {
        const { world } = this;
        const seconds = (ClientDate.now() - this.noted) / 1000;
        const { count, maxCount } = world.single(FrameTime);
        // At `maxCount`, another window has opened the school.
        if (seconds < MIN_ABSENCE_S || world.single(NewBieStepStorC).isNewbie || count >= maxCount) return;
        this.note(world.single(CurrencyStoreC).hasCurrency());
        this.ageCandidates(seconds);
        const { earned, wages } = this.earn(seconds);
        if (earned <= wages) return;
        const notes = reach('app_c/gold/gold_tips_manage')?.GoldTipsManage;
        notes?.addInfo(earned, '学生补贴');
        if (wages) notes?.addInfo(-wages, '员工工资');
        notes?.setHeight(NOTES_TOP + AdaptationManage.screenInfo.top);
        notes?.openMsgPage();
    }

    /**
     * Brings the next candidates of the talent market closer, which tells players when they come. The exam guide asks
     * for a certain candidate, so it keeps its list.
     */
    private ageCandidates(seconds: number) {
        if (guideNow(this.world.single(NewBieStepStorC)) === 'exam') return;
        const lists = this.world.single(RecruitListStoreC);
        for (const [type, left] of lists.time) lists.time.set(type, Math.max(Math.floor(left - seconds), 0));
        // Notifies the command log, since the next snapshot can be minutes away.
        lists.state = !lists.state;
    }

    /**
     * Books the hourly incomes and wages of an absence, during which the school's clock stood still. A loss isn't
     * booked, because the board of directors pays for it.
     */
    private earn(seconds: number) {
        const { world } = this;
        const frame = world.single(FrameTime);
        // A new school has little money: an absence pays for no more time than the school has been open.
        const paid = Math.min(seconds, OFFLINE_TIME_MAX, frame.curTime / 1000);
        const hours = Math.floor(paid / INCOME_INTERVAL_S);
        const { income, hourSpend } = getProfit([world.single(EconomyC), world.single(BuffC)]);
        const [earned, wages] = [hours * income, hours * hourSpend];
        if (earned > wages) {
            const money = world.single(CurrencyStoreC);
            money.changeMoney(earned);
            money.changeMoney(wages, false);
            saveLog(frame.count, world.single(CmdRecord));
        }
        return { earned, wages };
    }
}
