import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { StarStoreC } from 'app_b/ecs/component/school_store_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import { Entity, type World } from 'zu_utils/util/ecs';
import { delBtnAndModel, RightBtnManage } from './right_popbtn_manage';

const BOX = 'app_c-right_popbtn-btn_box-btn_box';
const { stage, show, texts } = await openScreenStage(BOX);

let world: World;
let box: Widget;
const names = () => (box.props.info as { name: string }[]).map(({ name }) => name);

beforeEach(async () => {
    ({ world } = await openSchool());
    box = show(BOX);
});

afterEach(() => {
    for (const name of names()) RightBtnManage.closeBtn(name);
    stage.pass(600);
    removeWidget(box);
});

test('each offer has one button, which keeps its widget when another one closes', () => {
    RightBtnManage.createBtn('rewardTask', undefined, '00:01:00');
    RightBtnManage.createBtn('sendMoney', 'moneyAnim', undefined, true);
    RightBtnManage.createBtn('skipNight', 'moonAnim', undefined, true);
    RightBtnManage.createBtn('sendMoney', 'moneyAnim', undefined, true);
    expect(names()).toEqual(['rewardTask', 'sendMoney', 'skipNight']);

    const last = RightBtnManage.getBtn('skipNight');
    RightBtnManage.closeBtn('sendMoney');
    RightBtnManage.closeBtn('sendMoney');
    RightBtnManage.closeBtn('nothing');
    stage.pass(600);
    expect(names()).toEqual(['rewardTask', 'skipNight']);
    expect(RightBtnManage.getBtn('sendMoney')).toBeUndefined();
    expect(RightBtnManage.getBtn('skipNight')).toBe(last);
    expect(last?.props.name).toBe('skipNight');
});

test('an offer that is renewed while its button slides out gets a new one at once', () => {
    RightBtnManage.createBtn('rewardTask', undefined, '00:00:10');
    RightBtnManage.closeBtn('rewardTask');
    stage.pass(200);
    RightBtnManage.createBtn('rewardTask', undefined, '00:01:00');
    stage.pass(600);
    expect([names(), texts(box)]).toEqual([['rewardTask'], ['00:01:00']]);
});

test('the task counts down, and its end releases the student, once', () => {
    let clearings = 0;
    world.fetchSingle(RecoveryPreModelCmdC)?.addModifyListener(() => clearings++);
    const reward = world.single(RewardStateC);
    const [[student, data]] = [...world.fetchComponent(Entity, NpcFreeDataC)!.iter()];
    data.setSpecial('onTask', true);
    world.single(RewardC).setReward(RewardType.QA, 100, student);
    Object.assign(reward, { timer: 2, state: false });
    RightBtnManage.createBtn('rewardTask', undefined, '00:00:02');
    RightBtnManage.timeFlag = true;
    const shown = [0, 1, 2].map(() => {
        RightBtnManage.refreshTime();
        return texts(box).join();
    });
    expect(shown).toEqual(['00:00:02', '00:00:01', '']);
    expect([reward.state, RightBtnManage.timeFlag, data.getSpecialState('onTask')]).toEqual([true, false, false]);
    stage.pass(600);
    expect(names()).toEqual([]);
    // This function also runs at the end of the principal's skill, when the student may have a new event.
    delBtnAndModel(reward);
    expect(clearings).toBe(1);
});

test('with five stars the button stays: the skill waits behind it', () => {
    world.single(StarStoreC).addTotal(5);
    RightBtnManage.createBtn('rewardTask');
    RightBtnManage.timeFlag = true;
    RightBtnManage.refreshTime();
    stage.pass(600);
    expect(names()).toEqual(['rewardTask']);
    expect(RightBtnManage.getBtn('rewardTask')?.props.isSkill).toBe(true);
});
