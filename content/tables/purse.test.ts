import { getMap } from 'app_a/util/cfg_map';
import { BASE_gold, BASE_stuSubsidy } from 'app_b/cfg/basics/basics.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { cookCfg, financeCfg, subjectCfg } from 'app_b/cfg/subject/subject.struct';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { beforeAll, expect, test } from 'vitest';
import { loadTables } from './files';

beforeAll(loadTables);

const facility = (uname: string) =>
    [...getMap(FacilitiesCfg)!.values()].find((row) => row.uname === uname && row.level === 1)!;
const room = (uname: string) => [...getMap(RoomPlanCfg)!.values()].find((row) => row.uname === uname)!;
const worker = (id: number) => (getMap(subjectCfg, id) ?? getMap(financeCfg, id) ?? getMap(cookCfg, id))!;

const coins = (needs: { k: number; v: number | string }[]) => Number(needs.find(({ k }) => k === 1)?.v ?? 0);
const sponsor = 300;

test('the money of a new school lasts for all purchases of the guides', () => {
    let [purse, subsidy, wages] = [BASE_gold, BASE_stuSubsidy, 0];
    const hire = (id: number) => {
        purse -= worker(id).needMoney;
        wages += worker(id).pay;
    };
    const buy = (...names: string[]) => {
        for (const name of names) {
            const { condition, attribute } = facility(`school01$${name}`);
            purse -= coins(condition);
            subsidy += attribute.find(({ k }) => k === 'stuSubsidy')?.v ?? 0;
        }
    };
    const desk = (n: number) => `cla01$cla01_desk0${n}`;
    /** Purchases of the guides and the sponsor's gift, in their order, and the money left after each. */
    const steps: [step: string, left: number, act: () => void][] = [
        ['the clerk', 2800, () => hire(83001)],
        ['the teacher', 2500, () => hire(93012)],
        ['desk 1', 2450, () => buy(desk(1))],
        ['the dispenser', 2350, () => buy('cla01$cla01_waterdis')],
        ['desk 2', 2300, () => buy(desk(2))],
        ['the canteen', 800, () => (purse -= coins(room('school01$can01').deblocking))],
        ['the cook', 500, () => hire(72001)],
        ['a table', 400, () => buy('can01$can01_table01')],
        ['the sponsor', 700, () => (purse += sponsor)],
        ['six desks', 400, () => buy(...[3, 4, 5, 6, 7, 8].map(desk))],
        ['a maths teacher', 200, () => hire(92002)],
        ['the library', 200, () => (purse -= coins(room('school01$lib01').deblocking))],
    ];
    for (const [step, left, act] of steps) {
        act();
        expect([step, purse]).toEqual([step, left]);
    }
    expect({ subsidy, wages }).toEqual({ subsidy: 29, wages: 9 });
    // The library must be free: its guide can't be skipped, even if the player has no money.
    expect(room('school01$lib01').deblocking).toEqual([]);
});
