import { ClientDate } from 'app_a/util/client_date';
import { BookStateFlag, WaitStateFlag } from 'app_b/constant/school_con';
import { ClassroomBindStoreC, LibraryBooksStorC } from 'app_b/ecs/component/class_store_c';
import { AppointMasterCmdC, AppointNpcCmdC, RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import {
    AdvertCmdC,
    AreaRoomUnlockCmd,
    BuffCmdSingle,
    CardCmdSingle,
    FacilitiesUnlockCmd,
    LuckDrawCmdSingle,
    MarketGetCmdC,
    RefreshLuckDrawCmd,
    SpecialUnlockBookCmd,
    TaskReceiveCmdC,
    UnlockBookCmd,
} from 'app_b/ecs/component/school_cmd_c';
import { LoginMainEndCmdC, UnlockAreaRoomControlCmdC, UnlockBookControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { TaskReceivState, TaskReceivStateFlag } from 'app_b/ecs/component/school_show_c';
import {
    ActionStoreC,
    CurrencyStoreC,
    DecorationStoreC,
    FlyersC,
    LuckDrawInfoSingle,
    MarketMoneyC,
    TaskStoreC,
} from 'app_b/ecs/component/school_store_c';
import { initLibraryBooks } from 'app_b/ecs/utils/cfg_tool';
import { checkUnlockingConditions } from 'app_c/task/tool/task_tool';
import { RecordLoadCmd } from 'zu_common/scene/single/global';
import { listenModify, type World } from 'zu_utils/util/ecs';
import { finishRoom, finishRooms, unlockFacility, unlockRoom } from './logic_building';
import { appointClassMaster, appointTeacher } from './logic_posts';
import { addCard, drawPrizes } from './logic_prizes';
import { dismissForDebt, recruitOrDismiss } from './logic_staff';
import { getTaskCfg } from './logic_util';

const COINS = 1;

/** Carries out or refuses many of the player's commands, synchronously except for the construction of rooms. */
export class SchoolLogicSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    // ---- building

    @listenModify(AreaRoomUnlockCmd)
    unlock() {
        unlockRoom(this.world);
    }

    @listenModify(UnlockAreaRoomControlCmdC)
    unlockEnd() {
        const { state, data } = this.world.single(UnlockAreaRoomControlCmdC).getInfo() ?? {};
        if (state === WaitStateFlag.success && data) finishRoom(this.world, data.realPreUname);
    }

    @listenModify(FacilitiesUnlockCmd)
    unlockDecoration() {
        unlockFacility(this.world);
    }

    // ---- staff

    @listenModify(RecruitNpcCmdC)
    updataRecruit() {
        recruitOrDismiss(this.world);
    }

    @listenModify(AppointNpcCmdC)
    appointPosition() {
        appointTeacher(this.world);
    }

    @listenModify(AppointMasterCmdC)
    appointMaster() {
        appointClassMaster(this.world);
    }

    @listenModify(CurrencyStoreC)
    dismiss() {
        dismissForDebt(this.world);
    }

    // ---- rewards

    @listenModify(TaskReceiveCmdC)
    updataTask() {
        const { world } = this;
        finishRooms(world);
        const { id } = world.single(TaskReceiveCmdC);
        const tasks = world.single(TaskStoreC);
        const result = world.single(TaskReceivState);
        const task = getTaskCfg(id);
        const answer = (state: number) => {
            result.info = { state };
        };
        if (id !== tasks.getCurrentTask() || !task) return answer(TaskReceivStateFlag.idError);
        const isDone = checkUnlockingConditions(
            task,
            world.single(DecorationStoreC).info,
            world.single(NpcStoreC).npcNum,
            world.single(ActionStoreC).getList(),
            world.single(ClassroomBindStoreC),
            world.single(FlyersC),
        );
        if (!isDone) return answer(TaskReceivStateFlag.condition);
        this.earn(task.awards.find(({ k }) => k === COINS)?.v ?? 0);
        tasks.setNextTask(task.next);
        answer(task.next === 0 ? TaskReceivStateFlag.complete : TaskReceivStateFlag.success);
    }

    @listenModify(LuckDrawCmdSingle)
    updataLuckDraw() {
        drawPrizes(this.world);
    }

    /** Starts a new day of draws. In a replay, the day is the one on which the log was saved. */
    @listenModify(RefreshLuckDrawCmd)
    refreshLuckDrawInfo() {
        const isReplay = !this.world.single(LoginMainEndCmdC).state;
        const saveTime = this.world.single(RecordLoadCmd).data?.saveTime;
        const last_day = isReplay && saveTime ? saveTime : ClientDate.now();
        Object.assign(this.world.single(LuckDrawInfoSingle).info, { free: 0, num: 0, last_day });
    }

    @listenModify(CardCmdSingle)
    updataCardInfo() {
        addCard(this.world);
    }

    @listenModify(MarketGetCmdC)
    getMarketMoney() {
        const takings = this.world.single(MarketMoneyC);
        this.earn(takings.colletMoney);
        takings.clearMoney();
    }

    @listenModify(AdvertCmdC)
    addMoneyByAdvert() {
        const gift = this.world.single(AdvertCmdC).info;
        if (!gift) return;
        this.earn(gift.money);
        this.world.single(BuffCmdSingle).setInfo(gift.buff, null);
    }

    private earn(amount: number) {
        this.world.single(CurrencyStoreC).changeMoney(amount);
    }

    // ---- books

    @listenModify(UnlockBookCmd)
    unlockBook() {
        const { unlockBookId: id, unlockBookMoney: price, name } = this.world.single(UnlockBookCmd).info;
        const currency = this.world.single(CurrencyStoreC);
        const library = this.world.single(LibraryBooksStorC);
        const result = this.world.single(UnlockBookControlCmdC);
        const forSale = library.getLockBookList();
        if (!currency.canPay(price ?? 0)) return result.setInfo(BookStateFlag.moneyErr);
        if (id === null || !initLibraryBooks().has(id)) return result.setInfo(BookStateFlag.nonExist);
        if (library.getBooks().includes(id)) return result.setInfo(BookStateFlag.unlocked);
        // The list is empty before the first purchase.
        if (forSale.length > 0 && !forSale.includes(id)) return result.setInfo(BookStateFlag.nonExist);
        library.setBooks(id);
        currency.changeMoney(price ?? 0, false);
        Object.assign(result, { currentName: name, currentId: id });
        result.setInfo(BookStateFlag.success);
    }

    @listenModify(SpecialUnlockBookCmd)
    specialUnlockBook() {
        const { unlockBookId: id, name } = this.world.single(SpecialUnlockBookCmd).info;
        const library = this.world.single(LibraryBooksStorC);
        const result = this.world.single(UnlockBookControlCmdC);
        if (id === null || ![...library.getBooks(), ...library.getLockBookList()].includes(id)) {
            return result.setInfo(BookStateFlag.nonExist);
        }
        library.setSpecialBooks(id);
        Object.assign(result, { currentName: name, currentId: id });
        result.setInfo(BookStateFlag.success);
    }
}
