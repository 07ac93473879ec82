import { behavior_conversion_cfg } from 'app_b/cfg/behavior_conversion/behavior_conversion.struct';
import { school_state_conversion_cfg } from 'app_b/cfg/school_state_conversion/schoolState_conversion.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { expect, test, vi } from 'vitest';
import { FrameTime } from 'zu_common/scene/single/global';
import { cfgMgr } from 'zu_utils/util/cfg';
import { World } from 'zu_utils/util/ecs';
import { EconomyC, EmotionControlC, RandomC } from './school_c';
import { TimelineC } from './timeline_c';

const { god, stu, tea, rew } = NpcType;

function countChanges<T extends object>(single: T) {
    const world = new World();
    world.registerSingle(single);
    const listener = vi.fn();
    world.fetchSingle(single.constructor as new () => T)?.addModifyListener(listener);
    return listener;
}

test('states for all characters override those of a single type', () => {
    cfgMgr.setArr(behavior_conversion_cfg._$info.name, [
        behavior_conversion_cfg.__create([1, 'lesson', 'go_statrClass', stu, '']),
        behavior_conversion_cfg.__create([2, 'leaveSchool', 'hide', stu, '']),
        behavior_conversion_cfg.__create([3, 'leaveSchool', 'go_schoolgate', god, '']),
        behavior_conversion_cfg.__create([4, 'lesson', 'null', tea, '']),
        behavior_conversion_cfg.__create([5, 'lesson', 'watch', rew, '']),
    ]);
    cfgMgr.setArr(school_state_conversion_cfg._$info.name, [
        school_state_conversion_cfg.__create([
            1,
            'have_class',
            [
                { k: stu, v: 'lesson' },
                { k: tea, v: 'a' },
                { k: tea, v: 'b' },
            ],
        ]),
    ]);
    const timeline = new TimelineC();
    const states = (type: number) => ['lesson', 'leaveSchool'].map((state) => timeline.getBehaviorState(type, state));
    expect(states(stu)).toEqual(['go_statrClass', 'go_schoolgate']);
    expect(states(tea)).toEqual([null, 'go_schoolgate']);
    expect(states(rew)).toEqual([null, 'go_schoolgate']);
    expect(states(god)).toEqual([null, null]);
    expect(timeline.getNpcStateList('have_class', tea).map(({ v }) => v)).toEqual(['a', 'b']);
    expect(timeline.getNpcStateList('picnic', tea)).toEqual([]);

    const listener = countChanges(timeline);
    timeline.updateTime(0, 0, 0);
    expect(timeline.schoolTimeInfo).toEqual({ ter: 1, day: 1, sec: 218 });
    expect(listener).toHaveBeenCalledOnce();
});

test('incomes add up exactly, and a kind that does not exist changes nothing', () => {
    const economy = new EconomyC();
    const listener = countChanges(economy);
    economy.economyInfoUpdata(0.1, true, 'stuSubsidy');
    economy.economyInfoUpdata(0.2, true, 'stuSubsidy');
    economy.economyInfoUpdata(5, false, 'salary');
    economy.spendInfoUpdata(30);
    expect(economy.getAllEconomyInfo().income.regular).toEqual({ schSubsidy: 0, stuSubsidy: 0.3 });
    expect(economy.getAllEconomyInfo().spend.regular).toBe(30);
    expect(listener).toHaveBeenCalledTimes(3);
});

test('good furniture makes lessons easier', () => {
    const emotions = new EmotionControlC();
    emotions.setRoom(new Map([['school01$cla01', 12]]));
    expect([emotions.getClassDeduction(), emotions.getClassDeduction('school01$cla01')]).toEqual([-20, -8]);
    emotions.addVariation('par_mood', 3);
    emotions.addVariation('happy', 3);
    expect([emotions.getVariation('par_mood'), emotions.getVariation('happy')]).toEqual([0, 4]);
});

test('random numbers depend on the frame, not on earlier draws', () => {
    const draw = (frameCounts: number[], seed = 1766700000000) => {
        const frame = new FrameTime();
        const random = new RandomC();
        random.seed(seed, frame);
        return frameCounts.map((count) => {
            frame.count = count;
            return [random.info.nextInt(1, 1e9), random.info.nextInt(1, 1e9), random.life.nextInt(1, 1e9)];
        });
    };
    const [first, second] = draw([100, 101]);
    expect(draw([7, 101, 100]).slice(1)).toEqual([second, first]);
    expect(new Set([...first, ...second, ...draw([100], 5)[0]]).size).toBe(9);

    const frames = Array.from({ length: 6000 }, (_, i) => i);
    const frame = new FrameTime();
    const random = new RandomC();
    random.seed(1, frame);
    const sides = [0, 0, 0, 0, 0, 0];
    for (const count of frames) {
        frame.count = count;
        sides[random.info.nextInt(0, 5)]++;
    }
    for (const times of sides) expect(Math.abs(times - 1000)).toBeLessThan(120);
});
