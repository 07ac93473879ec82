import { NpcType } from 'app_b/constant/npc_con';
import { RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { FacilitiesUnlockCmd } from 'app_b/ecs/component/school_cmd_c';
import { BehaviorUseTime, SceneDataUpdateLoadCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { NpcLogicSys } from 'app_b/ecs/system/npc_fun_sys';
import { getRoomPlanCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { commandSingles } from 'app_b/scene/world_content';
import { openEmptySchool } from 'app_b/utils/places.fixture';
import {
    getRoomDesignatedGrade,
    getRoomPlanFacilities,
    getRoomPlanLockProcess,
} from 'app_b/utils/school_decoration_tool';
import { areaLockSuccess, byNamegetRealEid, getSpecifiedList } from 'app_b/utils/school_scene_tool';
import { unlockFacility } from 'app_c/ecs/system/logic_building';
import { recruitOrDismiss } from 'app_c/ecs/system/logic_staff';
import { getAllFacilitiesCfg } from 'app_c/ecs/system/logic_util';
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { NodeLib } from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { Entity } from 'zu_utils/util/ecs';
import * as tool from './economy_tool';

/** Opens a new school, and returns steps by which it grows or shrinks. */
function openNewSchool() {
    const { world } = openEmptySchool({ prepared: false });
    for (const [key, Kind] of Object.entries(commandSingles)) world.registerSingle(new Kind(), key);
    world.registerSystem('npcLogicSys', new NpcLogicSys());
    const [economy, decoration, roster, lib] = [EconomyC, DecorationStoreC, NpcStoreC, NodeLib].map((Kind) =>
        world.single<object>(Kind),
    ) as [EconomyC, DecorationStoreC, NpcStoreC, NodeLib];
    const load = world.single(SceneDataUpdateLoadCmdC);
    const rows = [...getAllFacilitiesCfg().values()];
    const rooms = [...new Set(rows.map(({ room }) => room))];
    const { unlockList, decorationLevel } = decoration.info;
    const staff = (type: number) => [...roster.getNpcMap()].filter((person) => person[1] === type);
    const kinds = [NpcType.tea, NpcType.che, NpcType.fin];
    const rowIdOf = (uname: string) =>
        Number(world.fetchData(Entity, NpcFreeDataC).get(byNamegetRealEid(uname)!)!.getFreeData('cfgId'));
    world.single(CurrencyStoreC).changeMoney(1e9);
    const steps = {
        unlock(n: number) {
            const room = rooms[n % rooms.length];
            if (unlockList.includes(room) || !getRoomPlanCfg(room, true)) return;
            areaLockSuccess(room, [decoration, world.single(PreferbEntytyDestroyCmdC), load, economy], [lib]);
        },
        improve(n: number) {
            const built = rooms.filter((name) => unlockList.includes(name));
            const room = built[n % built.length];
            const prefab = lib.getPreferbPnodeCfgByPid(decoration.info.nodeTree.get(room)!);
            const pieces = getSpecifiedList(prefab, 'isDecoration');
            const piece = pieces[Math.floor(n / built.length) % pieces.length];
            const uname = `${room}$${piece.nodeName}`;
            const level = (decorationLevel.get(uname) ?? 0) + 1;
            const pid = level === 1 ? piece.pid : `${piece.pid}_${level}`;
            world.single(FacilitiesUnlockCmd).info = { areaPrefix: room, uname, pid };
            if (getRoomDesignatedGrade(rows, level, pid, room, uname)) unlockFacility(world);
        },
        hire(n: number) {
            const type = kinds[n % 3];
            const offers = [...getSubjectCfg(type)!.values()];
            if (staff(type).length > 2) return;
            world.single(RecruitNpcCmdC).setCmd(type, true, offers[n % offers.length].id);
            recruitOrDismiss(world);
        },
        dismiss(n: number) {
            const type = kinds[n % 3];
            const people = staff(type);
            if (people.length === 0) return;
            const [uname] = people[n % people.length];
            world.single(RecruitNpcCmdC).setCmd(type, false, rowIdOf(uname), uname);
            recruitOrDismiss(world);
        },
    };
    return { world, economy, decoration, roster, steps, rooms };
}

describe('what the school earns and spends', () => {
    it('is the same after many updates as when it is computed anew', () => {
        const step = fc.record({
            kind: fc.constantFrom('unlock', 'improve', 'improve', 'hire', 'dismiss'),
            n: fc.nat(999),
        });
        fc.assert(
            fc.property(fc.array(step, { minLength: 30, maxLength: 150, size: 'max' }), (script) => {
                const { economy, decoration, roster, steps, world } = openNewSchool();
                const sumLevels = () => [...decoration.info.decorationLevel.values()].reduce((sum, n) => sum + n, 0);
                const atFirst = sumLevels();
                for (const { kind, n } of script) steps[kind as keyof typeof steps](n);

                const recomputed = new EconomyC();
                tool.initSchoolEconomyInfo(recomputed, decoration, roster);
                expect(economy.data).toEqual(recomputed.data);
                expect(world.single(BehaviorUseTime).usedTime).toEqual(new BehaviorUseTime().usedTime);
                expect(decoration.info.completed).toBe(sumLevels() - atFirst);
                for (const [type, indexes] of roster.npcNum) {
                    const people = [...roster.getNpcMap().values()].filter((one) => one === type);
                    expect([type, indexes.length]).toEqual([type, people.length]);
                }
            }),
            { numRuns: 30, interruptAfterTimeLimit: 30_000 },
        );
    }, 60_000);

    it('is complete in every room and earns more once all is built', () => {
        const { economy, decoration, steps, rooms } = openNewSchool();
        const before = tool.getHourlyIncome(economy);
        for (const n of rooms.keys()) steps.unlock(n);
        for (let n = 0; n < 3000; n++) steps.improve(n);
        expect(tool.getHourlyIncome(economy)).toBeGreaterThan(before);
        for (const room of decoration.info.unlockList.filter((name) => getRoomPlanFacilities(name).length > 0)) {
            expect([room, getRoomPlanLockProcess(room, decoration.info, 'schSubsidy').lockProcess]).toEqual([
                room,
                1.33,
            ]);
        }
    });

    it('starts with the subsidy for students, and hourly cards add to it', () => {
        const economy = new EconomyC();
        const { decoration, world } = openNewSchool();
        decoration.info.decorationLevel.clear();
        tool.initSchoolEconomyInfo(economy, decoration, new NpcStoreC());
        expect([tool.getHourlyIncome(economy), tool.getHourlySpend(economy)]).toEqual([20, 0]);
        expect([...tool.getRandomIncome(economy)]).toEqual([
            ['学费', 10],
            ['毕业补贴', 0],
            ['食堂消费', 5],
            ['超市购物', 0],
        ]);
        economy.spendInfoUpdata(35);
        expect(tool.getTotalIncome(economy)).toBe(-15);
        const buffs = new BuffC();
        expect(tool.getAllHourlyIncome(economy, buffs)).toBe(20);
        const buff = { buffId: 1, eventName: '', probability: null, duration: 0 };
        buffs.set(7, [
            { ...buff, money: 8.5 },
            { ...buff, money: 99 },
        ]);
        buffs.set(8, [{ ...buff, money: null }]);
        expect(tool.getAllHourlyIncome(economy, buffs)).toBe(28.5);
        buffs.set(8, [{ ...buff, money: 4 }]);
        expect(tool.getAllHourlyIncome(economy, buffs)).toBe(32.5);

        const currency = world.single(CurrencyStoreC);
        const money = currency.hasCurrency();
        tool.guideHourlyRevenue([currency, economy]);
        expect(currency.hasCurrency() - money).toBe(-15);
    });

    it('ignores unknown kinds of income', () => {
        const { economy } = openNewSchool();
        const before = structuredClone(economy.data);
        tool.addIcome(new Map([['rent', 5]]), economy);
        tool.addIcome(
            new Map([
                ['rent', 5],
                ['stuSubsidy', 0.1],
                ['extra', 0.2],
            ]),
            economy,
        );
        before.income.regular.stuSubsidy += 0.1;
        before.income.random.extra += 0.2;
        expect(economy.data).toEqual(before);
    });
});
