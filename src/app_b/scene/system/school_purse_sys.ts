import { save_con } from 'app_a/cmd/data_con';
import { HOUR } from 'app_b/constant/school_con';
import { LearnedCmdC, PurseCmdC } from 'app_b/ecs/component/school_cmd_c';
import { CurrencyStoreC, KnowledgeC, MarketMoneyC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { RestoreSingle } from 'zu_common/scene/component/cmd_save_c';
import { CmdRecord, FrameTime } from 'zu_common/scene/single/global';
import { writeEntry } from 'zu_common/scene/util/command_log';
import { listenModify, type Single, type World } from 'zu_utils/util/ecs';

const [PURSE, LEARNED] = ['purseCmd', 'learnedCmd'].map((key) => save_con.NEED_SAVE_CMD.indexOf(key) + 1);

/** Logs the school's current money and knowledge. A replay restores them after frame `frameCount`. */
export function logMoney(world: World, frameCount: number, record: CmdRecord) {
    const { add, cost } = world.single(CurrencyStoreC).info;
    const till = world.single(MarketMoneyC).colletMoney;
    const { total, schoolTotal } = world.single(KnowledgeC);
    const purse = Object.assign(new PurseCmdC(), { info: { add, cost, till } });
    const learned = Object.assign(new LearnedCmdC(), { info: { total, schoolTotal } });
    writeEntry(record, frameCount, PURSE, 0, purse);
    writeEntry(record, frameCount, LEARNED, 0, learned);
}

/**
 * Logs the school's money after coins were added without a command. Otherwise a replay could refuse what was bought
 * with them.
 */
export function logGift(world: World) {
    const { count, running } = world.single(FrameTime);
    const record = world.fetchSingle(CmdRecord)?.data;
    if (record) logMoney(world, running ? count - 1 : count, record);
}

/**
 * Keeps money and knowledge correct in a replay. Snapshots don't contain the characters' behaviour states, so in a
 * replay, characters eat, pay and learn at other times than before, or not at all. The log therefore records both
 * values whenever something depends on them.
 */
export class SchoolPurseSys {
    declare private world: World;
    private notedFrame = -1;

    /** Listens before the systems that execute the commands, so that it logs the values before they change. */
    setup(world: World) {
        this.world = world;
        const frame = world.single(FrameTime);
        for (const key of save_con.NEED_SAVE_CMD) {
            (world.fetchByKey(key) as unknown as Single<object>).addModifyListener(() => {
                // Logs only before the first command between two frames: it can trigger others while its price is only
                // partly paid.
                if (frame.running || this.notedFrame === frame.count) return;
                this.notedFrame = frame.count;
                this.note(frame.count);
            });
        }
    }

    /**
     * Logs the school's money before income and wages are booked. Without this entry, a replay could go bankrupt and
     * dismiss staff.
     */
    @listenModify(TimelineC)
    noteHour() {
        const { world } = this;
        const isDue = world.single(TimelineC).schoolTimeInfo.sec % (HOUR / 2) === 0;
        if (isDue && !world.fetchSingle(RestoreSingle)?.data.runing) this.note(world.single(FrameTime).count - 1);
    }

    private note(frameCount: number) {
        const record = this.world.fetchSingle(CmdRecord)?.data;
        if (record) logMoney(this.world, frameCount, record);
    }

    @listenModify(PurseCmdC)
    restoreMoney() {
        const { info } = this.world.single(PurseCmdC);
        if (!info) return;
        const { add, cost, till } = info;
        this.world.single(CurrencyStoreC).info = { add, cost };
        this.world.single(MarketMoneyC).colletMoney = till;
    }

    @listenModify(LearnedCmdC)
    restoreKnowledge() {
        Object.assign(this.world.single(KnowledgeC), this.world.single(LearnedCmdC).info);
    }
}
