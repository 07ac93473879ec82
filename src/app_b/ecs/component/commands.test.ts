import { save_con } from 'app_a/cmd/data_con';
import { readable } from 'app_a/cmd/readable.fixture';
import { expect, test } from 'vitest';
import { CmdRecord, FrameTime, RecordLoadCmd } from 'zu_common/scene/single/global';
import { init, initCmdRecord } from 'zu_common/scene/util/init_util';
import { BonBuffer } from 'zu_utils/serialization/bon';
import type { Single } from 'zu_utils/util/ecs';
import { RecruitListStoreC } from './class_store_c';
import { AppointMasterCmdC, AppointNpcCmdC, RecruitNpcCmdC } from './npc_cmd_c';
import type { Saved } from './saved';
import * as cmd from './school_cmd_c';
import { NewBieStepStorC, RewardDueC } from './school_store_c';

/** Pairs a command with a function that issues it. */
const given = <C extends Saved>(command: C, give: (command: C) => void) => ({ command, give: () => give(command) });

const commands = {
    newBieStepStorC: given(new NewBieStepStorC(), (guide) => {
        guide.step = 5;
    }),
    saveCmd: given(new cmd.SaveCmd(), (save) => save.save()),
    areaRoomUnlockCmd: given(new cmd.AreaRoomUnlockCmd(), (unlock) => {
        unlock.info = { areaPrefix: 'school01$lib01lock', rayId: 7, pos: [1.5, 0, -3] };
    }),
    taskReceiveCmd: given(new cmd.TaskReceiveCmdC(), (task) => {
        task.id = 3;
    }),
    facilitiesUnlockCmd: given(new cmd.FacilitiesUnlockCmd(), (facility) => {
        facility.info = { areaPrefix: 'school01$cla01', uname: 'school01$cla01$cla01_desk02', pid: 'cladesk_2' };
    }),
    recruitNpcCmd: given(new RecruitNpcCmdC(), (recruit) => recruit.setCmd(3, true, 92001)),
    luckDrawCmdSingle: given(new cmd.LuckDrawCmdSingle(), (draw) => {
        draw.info++;
    }),
    rewardGetCmd: given(new cmd.RewardGetCmdC(), (reward) => reward.setReward(500)),
    skillCmd: given(new cmd.SkillCmdC(), (skill) => skill.releaseSkills()),
    marketGetCmd: given(new cmd.MarketGetCmdC(), (market) => market.getMoney()),
    doubleProfitCmd: given(new cmd.DoubleProfitCmdC(), (double) => double.trigger()),
    advertNpcCmd: given(new cmd.AdvertCmdC(), (advert) => {
        advert.info = { money: 900, buff: 6 };
    }),
    graduationCmd: given(new cmd.GraduationCmdC(), (graduation) => graduation.changeState(120)),
    flyersEventCmdC: given(new cmd.FlyersEventCmdC(), (flyer) => flyer.notifyEvent(1, 42)),
    appointNpcCmd: given(new AppointNpcCmdC(), (appoint) => appoint.appointNpc(2, 'Math', 4)),
    refreshRecruitCmdC: given(new cmd.RefreshRecruitCmdC(), (refresh) => {
        refresh.info = { type: 3, isAd: true };
    }),
    appointMasterCmdC: given(new AppointMasterCmdC(), (master) => master.appointMaster(4, true)),
    refreshLuckDrawCmd: given(new cmd.RefreshLuckDrawCmd(), (refresh) => refresh.refresh()),
    unlockBookCmd: given(new cmd.UnlockBookCmd(), (book) => {
        book.info = { unlockBookId: 10201, unlockBookMoney: 300, name: '三字经' };
    }),
    specialUnlockBookCmd: given(new cmd.SpecialUnlockBookCmd(), (book) => {
        book.info = { unlockBookId: 10202, unlockBookMoney: 0, name: '论语' };
    }),
    internetPrizeCmd: given(new cmd.InternetPrizeCmdC(), (prize) => {
        prize.info = { teacher: 'school01$p_mod_teacher011', exp: 30, students: 3 };
    }),
    purseCmd: given(new cmd.PurseCmdC(), (purse) => {
        purse.info = { add: 3400, cost: 900, till: 12 };
    }),
    learnedCmd: given(new cmd.LearnedCmdC(), (learned) => {
        learned.info = { total: 300, schoolTotal: 900 };
    }),
    flyersGiftCmd: given(new cmd.FlyersGiftCmdC(), (gift) => {
        gift.count = 16;
    }),
    rewardDueC: given(new RewardDueC(), (due) => {
        due.info = { type: 'find_item', stars: 1, name: '游戏手柄', picName: 'mesh_finditem06' };
    }),
    recruitListStoreC: given(new RecruitListStoreC(), (lists) => lists.setInfo(3, [92003, 93012])),
};

type Commands = [key: string, command: Saved][];

const blank = ([key, command]: Commands[number]): Commands[number] => [
    key,
    new (command.constructor as new () => Saved)(),
];

/** Creates a world that records these commands, and notes the fields that their listeners find. */
function recordingWorld(singles: Commands) {
    const world = init();
    const received: [key: string, found: object][] = [];
    for (const [key, command] of singles) {
        world.registerSingle(command, key);
        (world.fetchByKey(key) as Single<Saved>).addModifyListener(() => {
            const { __notify__, ...fields } = command;
            received.push([key, structuredClone(fields)]);
        });
    }
    initCmdRecord(world, save_con.NEED_SAVE_CMD, () => {}, '');
    return { world, received, record: world.single(CmdRecord) };
}

test('each command notifies its listeners once, is logged in the golden format, and notifies them again in a replay', async () => {
    const singles = Object.entries(commands).map(([key, { command }]) => [key, command] as Commands[number]);
    expect(singles.map(([key]) => key)).toEqual(save_con.NEED_SAVE_CMD);
    const { world, received, record } = recordingWorld(singles);
    world.single(FrameTime).count = 300;

    const lines = Object.entries(commands).map(([key, { give }]) => {
        const start = record.bon.tail;
        give();
        return `${key}\n    ${readable(record.bon.u8.slice(start, record.bon.tail))}`;
    });
    expect(received.map(([key]) => key)).toEqual(save_con.NEED_SAVE_CMD);
    await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot('commands.golden.txt');

    const later = recordingWorld(singles.map(blank));
    const bin = record.bon.getBuffer();
    later.world.single(RecordLoadCmd).load({ saveTime: 0, saveFram: 301, count: record.count, bin });
    // Stores are restored without notifying listeners, and `saveCmd` has no fields to restore. The id of a flyer's
    // parent isn't restored.
    for (const [key, found] of received) if (key === 'flyersEventCmdC') Object.assign(found, { id: null });
    const silent = ['newBieStepStorC', 'recruitListStoreC', 'rewardDueC', 'saveCmd'];
    expect(later.received).toEqual(received.filter(([key]) => !silent.includes(key)));
});

test('reads logs that hold only the toggles of the graduation and flyer commands', () => {
    const { world, received } = recordingWorld(
        Object.entries(commands).map(([key, { command }]) => blank([key, command])),
    );
    const bon = new BonBuffer();
    for (const [frame, store, state] of [
        [7, 13, true],
        [7, 14, true],
        [8, 14, false],
    ] as const)
        bon.writeBigInt(frame).writeInt(store).writeInt(0).writeBool(state);
    world.single(RecordLoadCmd).load({ saveTime: 0, saveFram: 9, count: 3, bin: bon.getBuffer() });
    expect(received).toEqual([
        ['graduationCmd', { money: 0, _state: true }],
        ['flyersEventCmdC', { level: 1, id: null, _state: true }],
        ['flyersEventCmdC', { level: 1, id: null, _state: false }],
    ]);
});
