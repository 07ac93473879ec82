/*
 * Collects the commands for the browser's console in one table and puts them on the global object
 * in debug mode. Commands that touch the school fetch save_con.world when they run, so they act on
 * the school that is open then. Some write to a component that the world holds once, others use
 * `of` to get at the component of a single character. The screens and logs are merged into the
 * table, while the commands for the 3D scene are installed separately because they need a scene.
 */
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { readGuide } from 'app_a/cmd/server/record_guide.topic';
import { type Notices, notifyMsg } from 'app_a/util/notice';

import { NpcType } from 'app_b/constant/npc_con';
import { SchoolScene } from 'app_b/constant/scene_data';
import { LIGHT_TYPE } from 'app_b/constant/school_con';
import { NpcCreateCmdC, NpcDestroyCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcAttrC, NpcEventC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import {
    AnimationPlayCmdC,
    EffectPlayCmdC,
    NpcDirectionShowCmdC,
    RecoveryPreModelCmdC,
    StageRewardStartCmdC,
    TipShowCmdC,
} from 'app_b/ecs/component/scene_fun_c';
import { LightAnimationCmdC } from 'app_b/ecs/component/scene_show_c';
import { BuffCmdSingle, FlyersEventCmdC, HandleTaskCmd, SkillCmdC } from 'app_b/ecs/component/school_cmd_c';
import { SwitchSchoolStateCmdC } from 'app_b/ecs/component/school_fun_c';
import { KnowledgeShowC } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, FlyersC } from 'app_b/ecs/component/school_store_c';
import { addFight, fightrInit } from 'app_b/fight/fight_init';
import { log } from 'app_b/fight/util/fight_log';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { logs } from 'app_b/utils/dev_logs';
import { listenForPanel, togglePanel } from 'app_b/utils/dev_panel';
import { openers } from 'app_b/utils/dev_screens';
import { getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { loadPreCmd } from 'app_b/utils/school_scene_tool';
import { getTimeline, getTimelineByDay, pauseFrameTime } from 'app_b/utils/school_time_tool';
import { GateWay } from 'zu_common/gateway/index';
import { MoveCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { PauseSingle } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { randomInt } from 'zu_utils/math/math';
import { type Class, type Component, Entity } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

export const dev = true;

/**
 * Gives undefined if the entity has no component of that kind. The callers check for this, so a
 * mistyped id is ignored without an error.
 */
const of = <T extends Component>(eid: number, Kind: Class<T>) => save_con.world.fetchData(Entity, Kind).get(eid);

/**
 * Default target of `ci`. The test of these commands expects the same number, so both have to
 * change together.
 */
const BENCH = 15092;
const DESK = 'school01$cla01$cla01_desk01';

/**
 * The result of fetchSys is cast to this type, so the compiler won't notice if the real method
 * gets another name or other parameters.
 */
interface EventSystem {
    manualTruancy(...args: unknown[]): void;
}

/** Commands for the browser's console. Their arguments aren't checked. */
const hooks = {
    // ---- the clock and the day
    pause: (flag?: boolean) => pauseFrameTime(!!flag),
    // Sets the rate instead of multiplying it: `speed(8)` twice stays at 8, and `speed()` returns
    // to 1.
    speed(rate = 1) {
        save_con.world.single(PauseSingle).speedRate = rate;
    },
    // Takes the day from the timeline, so the command asks for another state within the current
    // day.
    c: (state: string) =>
        save_con.world
            .single(SwitchSchoolStateCmdC)
            .setInfo(state, save_con.world.single(TimelineC).schoolTimeInfo.day),
    // Prints a message only if the time has a row but that row has nothing for the day. Silence
    // therefore means either that the state was found or that there is no row for `second`.
    findStateCfg(second: number, day: number) {
        const row = getTimeline(second);
        if (row && !getTimelineByDay(row, day)) console.log('没有找到对应学校状态');
    },
    lightTest: (type: number = LIGHT_TYPE.night) => save_con.world.single(LightAnimationCmdC).setLight(type),

    // ---- skips the first guide and the exam guide; works only while a dialogue is open
    jumpNewbie: () => reach('app_c/newbie/client/newbie_story/newbie_story')?.jumpOveNewbie(),

    // ---- characters
    addNpc: (
        behavior: string | null = null,
        type: number = NpcType.stu,
        position: number[] | null = null,
        uname: string | null = null,
    ) => save_con.world.single(NpcCreateCmdC).createNpc(behavior, type, position, uname),
    // Replaces the whole `info` object, so values from an earlier call don't linger. An omitted
    // argument is stored as undefined.
    destroyNpc(npcType?: number, uname?: string) {
        save_con.world.single(NpcDestroyCmdC).info = { npcType, uname };
    },
    // Calls the event system directly with the tables of behaviours and events. If the world
    // doesn't have that system, nothing happens.
    manualTruancyT(event = 'play_truant') {
        const { world } = save_con;
        const events = world.fetchSys('npcEventSys') as EventSystem | null;
        events?.manualTruancy(world.fetchData(Entity, BehaviorState), world.fetchData(Entity, NpcEventC), event);
    },
    setBehavior: (eid: number, state: string) => of(eid, BehaviorState)?.set(state),
    ci(eid: number, place = BENCH) {
        const move = of(eid, MoveCmdC);
        if (move) move.targetLoc = place;
    },
    dp(eid: number, target = DESK) {
        save_con.world.single(NpcDirectionShowCmdC).data = { eid, target };
    },
    // Goes through the teachers of the open school and skips those without NpcAttrC.
    addExp() {
        const teachers = getAllNpcEntityId(NpcType.tea, save_con.world.fetchData(Entity, NpcTypeC));
        for (const eid of teachers) of(eid, NpcAttrC)?.setAttr('exp', 20000);
    },

    // ---- animations, effects and labels of characters
    ki: (eid: number, animation = 'idle') => save_con.world.single(AnimationPlayCmdC).appointAnimation(eid, animation),
    cp: (eid: number) => save_con.world.single(RecoveryPreModelCmdC).setClear(eid),
    sp: (eid: number, state = 'shop_used') => save_con.world.single(EffectPlayCmdC).addState(state, eid),
    ap: (eid: number, effect = 'eff_biaoqing', state = 'angry') =>
        save_con.world.single(EffectPlayCmdC).appointEffcet(eid, effect, state),
    mp: (eid: number, type: number, state: string) =>
        save_con.world.single(EffectPlayCmdC).manageEffect(eid, type, state),
    ip: (eid: number, state = 'tv', model = 'eff_dianji') =>
        save_con.world.single(EffectPlayCmdC).setInteract(eid, state, model),
    // Makes the requests one directly after another, without a pause: a count of 3 calls setTip
    // three times for the same character, and a count of 0 shows nothing.
    showTip(eid: number, count = 1) {
        for (let i = 0; i < count; i++)
            save_con.world.single(TipShowCmdC).setTip(eid, '+100', 'dynamicText', 300, 'qian_hei', 4);
    },
    showKnow: () => save_con.world.single(KnowledgeShowC).changeState(1000, 500, true),

    /** Places the air conditioner of level 2 in the first classroom, without buying it. */
    addp: () => loadPreCmd(save_con.world.single(SpriteCmd), 'claaircon_2', 'school01$cla01$cla01_aircon'),

    // ---- money, cards, rewards
    addMoney: (amount = 100000, _second = 100000, add = true) =>
        save_con.world.single(CurrencyStoreC).changeMoney(amount, add),
    // Assigns the total, so two calls with 10 leave it at 10.
    addFlyers(count = 10) {
        save_con.world.single(FlyersC).totalNum = count;
    },
    handleFlyers: (parent: number) => save_con.world.single(FlyersEventCmdC).notifyEvent(1, parent),
    releaseSkills: () => save_con.world.single(SkillCmdC).releaseSkills(),
    // Without `eid`, setInfo receives undefined as its second argument and the buff isn't tied to
    // a character by this command.
    buffTest(card: number, eid?: number) {
        console.log('buff测试');
        save_con.world.single(BuffCmdSingle).setInfo(card, eid);
    },
    ooop: () => save_con.world.single(HandleTaskCmd).deal(),
    stage1: () => save_con.world.single(StageRewardStartCmdC).start(true),
    stage2: () => save_con.world.single(StageRewardStartCmdC).start(false),

    // ---- a separate battle: start it, add the fighters before the first round (800 ms), then read the log
    fightTest() {
        fightrInit();
    },
    addFight,
    log,

    // ---- notices, calls to the server, random numbers
    showMsg: (data: Notices['msg']) => notifyMsg('msg', data),
    // setInterval passes the values after `ms` on to notifyMsg, so the call is `notifyMsg('msg2',
    // data)`. The first notice comes after `ms` milliseconds, not at once, and later ones follow
    // at the same interval.
    test: (data: unknown, ms: number) => void setInterval(notifyMsg, ms, 'msg2', data),
    testAdResult: () => reportAd('send_money', true),
    // Waits for the server's answer before printing, so the line appears later than the command's
    // own result in the console.
    readGuide: async () => console.log('新手引导步数存储 === ', await GateWay.request(readGuide)),
    // Draws in units of `step` and scales back: for 10, 50 and 10 it asks for a number between 1
    // and 5 and multiplies it by 10. Both limits should be multiples of `step`, or randomInt gets
    // fractions. Inside the arrow function, the name means the imported function, not this
    // property.
    randomInt: (min: number, max: number, step: number) => randomInt(min / step, max / step) * step,

    ...openers,
    ...logs,

    // ---- the developer panel, which a sequence of taps opens too
    panel: togglePanel,
};

/** Installs the commands for the browser's console if the game runs in debug mode. */
export function installHooks() {
    // Reads the flag on each call, so debug mode has to be set before this runs. Otherwise the
    // global object stays untouched.
    if (!ZUSYS.Env.get('debug')) return;
    // The openers and logs are spread late in the table, so a command there would replace an
    // earlier one of the same name. Names have to be unique across the files, and they also become
    // plain globals of the page.
    Object.assign(globalThis, hooks);
    // Without a 3D scene, or if the module can't be reached, the other commands are still
    // installed.
    if (SchoolScene.sceneStruct) reach('app_b/utils/dev_sights')?.installSights();
    listenForPanel();
}
