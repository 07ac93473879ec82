import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { FlyersEventCmdC } from 'app_b/ecs/component/school_cmd_c';
import { SendMoneyState } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, FlyersC, MarketMoneyC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { byNamegetTransform } from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { openSchool } from 'content/school/open';
import { beforeEach, expect, test, vi } from 'vitest';
import { PreferbModelLibs, type ScenePool } from 'zu_common/scene_show/component/scene_show_c';
import type { World } from 'zu_utils/util/ecs';
import { MeshPickManage } from './mesh_pick_manage';

const opened: [name: string, props: Record<string, unknown>][] = [];
vi.mock('app_a/util/open', () => {
    const open = (name: string, props: Record<string, unknown>) => void opened.push([name, props]);
    return { popNew: open, popTip: open };
});
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));

let world: World;
let guide: NewBieStepStorC;

beforeEach(async () => {
    ({ world } = await openSchool());
    world.registerSingle(new PreferbModelLibs(), 'preferbModelLibs');
    const node = { position: { x: 0, y: 0, z: 0 } };
    world.single(PreferbModelLibs).recyclePool = { findTransformNode: () => node } as unknown as ScenePool;
    guide = world.single(NewBieStepStorC);
    opened.length = 0;
});

const tap = (name: string, pick?: Partial<AbstractMesh['_I_PICK']>, parent?: string) =>
    MeshPickManage.matchingMesh({
        name,
        parent: parent ? { name: parent } : null,
        _I_PICK: pick,
        getAbsolutePosition: () => ({ asArray: () => [1, 2, 3] }),
    } as unknown as AbstractMesh);

const [CANTEEN, LIBRARY, CLASSROOM] = ['can01', 'lib01', 'cla06'].map((room) => `school01$${room}lock`);

test.each([
    ['without a guide every room can be bought', { isNewbie: false, libraryStep: 0 }, [CANTEEN, LIBRARY, CLASSROOM]],
    ['the first guide blocks all rooms', { isNewbie: true, cannotClickBuildLand: true }, []],
    ['the first guide then allows only the canteen', { isNewbie: true, cannotClickBuildLand: false }, [CANTEEN]],
    ['the library guide allows only the library', { isNewbie: false, libraryStep: 1 }, [LIBRARY]],
    ['the library guide allows the library only once', { isNewbie: false, libraryStep: 2 }, []],
    ['after the guides all other rooms can be bought', { isNewbie: false, libraryStep: 99 }, [CANTEEN, CLASSROOM]],
])('%s', (_name, state, answering) => {
    const answers = [LIBRARY, CLASSROOM, CANTEEN].filter((lock) => {
        Object.assign(guide, state);
        opened.length = 0;
        tap('lock', { pickEventKey: 'pickUnlockArea', parentName: lock, rdIndex: 7 });
        const [, props] = opened[0] ?? [];
        if (props) expect(props).toMatchObject({ areaPrefix: lock, pos: [1, 2, 3], rayId: 7 });
        return props;
    });
    expect(answers.sort()).toEqual(answering.sort());
});

test('a parent takes one flyer, as long as there are any', () => {
    Object.assign(guide, { clickFlyAd: false, clickParent: false });
    const uname = 'school01$p_mod_teacher021';
    world.single(NpcCreateCmdC).createNpc(null, NpcType.par, null, uname);
    expect(byNamegetTransform(uname)).toBeDefined();
    const given = () => world.single(FlyersEventCmdC).state;
    const before = given();
    world.single(FlyersC).totalNum = 0;
    tap('mod_teacher02_1', undefined, uname);
    expect(given()).toBe(before);
    world.single(FlyersC).totalNum = 5;
    tap('mod_teacher02_1', undefined, uname);
    tap('mod_teacher02_1', undefined, uname);
    expect(given()).toBe(!before);
    expect(opened.map(([, { text }]) => text)).toEqual(['教室都坐满啦，新同学只能先回家！']);
});

test('the till is emptied into the school’s purse', () => {
    const money = world.single(CurrencyStoreC);
    const before = money.hasCurrency();
    const till = world.single(MarketMoneyC);
    till.addMoney(75);
    tap('coin', { pickEventKey: 'pickShoMoney', rdIndex: 1 });
    expect([money.hasCurrency() - before, till.colletMoney]).toEqual([75, 0]);
});

test('a lost item can be found only after the guide has explained it', () => {
    guide.poupedQues = 1;
    tap('item', { pickEventKey: 'pickFindItem', modelName: 'mod_finditem06' });
    expect(opened.splice(0)).toEqual([['app_a-widget-tips-tips', { text: '小朋友，试试点击右边的校长按钮吧' }]]);
    guide.poupedQues = 99;
    tap('item', { pickEventKey: 'pickFindItem', modelName: 'mod_finditem06' });
    expect(opened[0][1]).toMatchObject({ isRight: true, money: 300, stars: 1, name: '游戏手柄' });
});

test.each([
    ['fin01', NpcType.fin],
    ['can01', NpcType.che],
    ['cla06', NpcType.tea],
])('the sign above %s opens the page for hiring its staff', (room, npcType) => {
    tap('sign', { pickEventKey: 'pickRecruitTips', parentName: `school01$${room}` });
    expect(opened).toEqual([['app_c-recruit-client-recruit_details-recruit_details', { npcType }]]);
});

test('a student with the principal’s question asks it until the task ends, a sponsor makes her offer while she is there', () => {
    const [uname] = [...world.single(NpcStoreC).getNpcMap()].find(([, type]) => type === NpcType.stu)!;
    const bubble = () => tap('bubble', { pickEventKey: 'pickStuBubble', parentName: uname });
    bubble();
    expect(opened).toEqual([]);
    const task = world.single(RewardStateC);
    task.state = false;
    world.single(RewardC).setReward(RewardType.QA, 4, byNamegetRealEid(uname)!);
    bubble();
    task.resetState();
    bubble();
    expect(opened.splice(0)).toMatchObject([
        ['app_c-stage_reward-client-question-question', { type: RewardType.QA, taskId: 4 }],
    ]);

    tap('mod_secretary_1');
    expect(opened).toEqual([]);
    world.single(SendMoneyState).state = true;
    tap('mod_secretary_1');
    expect(opened).toMatchObject([['app_c-dialog_box-dialog_box', { type: 'npc', reward: expect.any(Number) }]]);
});
